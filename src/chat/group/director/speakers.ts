import { decodeXmlEntities } from '@/roles/official/xmlEntities';
import { getGroupDirectorShortSpeakerId } from './directorLimits';
import type { RoundMember } from './types';

/** The members' names by their short ids. */
export const buildShortSpeakerNameMap = (members: readonly RoundMember[]): Map<string, string> =>
  new Map(members.map(({ name }, i) => [getGroupDirectorShortSpeakerId(i), name.trim()]));

/** Who is meant by what a reply calls a speaker: a short id, a role's id or a name of one member. */
export function createSpeakerResolver(
  members: readonly RoundMember[],
): (speakerId: unknown) => string | undefined {
  const names = members.map(({ name }) => name.trim());
  const isOnly = (name: string) => names.indexOf(name) === names.lastIndexOf(name);
  const roleIds = new Map<string, string>();
  members.forEach(({ roleId }, i) => {
    roleIds.set(getGroupDirectorShortSpeakerId(i), roleId).set(roleId, roleId);
    const name = names[i]!;
    if (name && isOnly(name) && !roleIds.has(name)) roleIds.set(name, roleId);
  });
  return (speakerId) =>
    typeof speakerId === 'string' ? roleIds.get(decodeXmlEntities(speakerId)) : undefined;
}
