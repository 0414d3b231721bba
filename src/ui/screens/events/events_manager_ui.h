// EventsManagerUI: the week's events in an exported layout, which names its parts. It follows the schedule by itself
// while it is active.
//
//   + EventsManagerUI ListParent=/Events/List/Rows ListButtonOrginal=/Events/Row EventName=/Events/Info/Name ...
#pragma once
#include "model/events/event_schedule_catalog.h"
#include "ui/core/kit/panel.h"

class EventsManagerUI : public Component {
 public:
  // A picture for an event, which layouts may carry.
  struct EventInformations {
    std::string eventCode;
    std::shared_ptr<Sprite> eventImage;
    static void Fields(FieldList&);
  };

  Ref<Node> EventsListPanel, ListButtonOrginal, ListParent, loading;
  Ref<Node> EventEnteringParent, EventInfoPanel, GoToEventButton, AoGPanel;
  Ref<Text> EventName, EventTime, EventDescrip, EventChannel;
  std::vector<EventInformations> eventInformations;

  void ShowPanel();
  void ShiftDay(int delta);
  void ShowEvent(const std::string& eventCode);  // the number of a row

  void Created();
  void Enabled();
  void Disabled();
  static void Fields(FieldList&);

 private:
  void Ignore() {}  // for the actions that layouts store and nothing answers
  void WrapListInViewport();
  void ClearInfoPanel();
  void BuildDayBar();
  void AddRow(size_t index);

  std::vector<Ref<Node>> _slots;
  std::vector<QelEventScheduleCatalog::ScheduleEntry> _visible;
  Ref<Text> _dayLabel, _emptyLabel;
  int _day = 0;
};

// On each row of that list.
class EventsListButtonUI : public Component {
 public:
  Ref<EventsManagerUI> eventManager;
  std::string eventCode;
  Ref<Text> eventName;

  void Click();
  static void Fields(FieldList&);
};
