import { decodeXmlEntities } from '@/roles/official/xmlEntities';
import { getGroupDirectorShortSpeakerId } from './directorLimits';
import type { GroupMemberIdAndName } from './types';

/**
 * Maps the short ids of the members, such as "r1", to their names. The AI uses the short ids in its
 * replies.
 */
export const buildShortSpeakerNameMap = (
  members: readonly GroupMemberIdAndName[],
): Map<string, string> =>
  new Map(members.map(({ name }, i) => [getGroupDirectorShortSpeakerId(i), name.trim()]));

/**
 * Returns a function that finds the `roleId` of a speaker in a reply. The AI model may have written
 * a short id, the `roleId` or the name. If several members share the name, the result is undefined.
 */
export function createSpeakerIdResolver(
  members: readonly GroupMemberIdAndName[],
): (speakerId: unknown) => string | undefined {
  const names = members.map(({ name }) => name.trim());
  const isUnique = (name: string) => names.indexOf(name) === names.lastIndexOf(name);
  const roleIds = new Map<string, string>();
  members.forEach(({ roleId }, i) => {
    roleIds.set(getGroupDirectorShortSpeakerId(i), roleId).set(roleId, roleId);
    const name = names[i]!;
    if (name && isUnique(name) && !roleIds.has(name)) roleIds.set(name, roleId);
  });
  return (speakerId) =>
    typeof speakerId === 'string' ? roleIds.get(decodeXmlEntities(speakerId)) : undefined;
}
