#pragma once

class QelByteBuffer;
struct QelSkillRow;

// Times and reach of the own character's skills, with their soul gems.
namespace QelSkillTiming {
float CastSeconds(const QelSkillRow& skill);
float RecastSeconds(const QelSkillRow& skill);
float Reach(const QelSkillRow& skill);        // metres
int32_t CastData8(const QelSkillRow& skill);  // by how many percent it is cast faster, for the server

void ReadRecast(QelByteBuffer& body);  // the server corrects the cooldowns
}  // namespace QelSkillTiming
