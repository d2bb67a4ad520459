/*
 * Turns group chat activity into analytics events for sent messages, received messages and failed
 * replies. Each event carries a description of the group. The events for received messages and
 * failures look the group up by id at that moment, while the event for a sent message uses the
 * group that the caller passes. The text of a sent message is only searched for mentions, which
 * are reported as role ids.
 */
import { getLoggableReason, MessageType } from '@/ai';
import { buildGroupTrackInfo, sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { getGroupById } from '@/core/state';
import { parseMessageContent, type ChatGroup, type GroupMember, type LocalMessage } from '@/model';
import { extractRoleMentions } from '../../composer/mentions/roleMentions';
import { GroupReplyError } from '../director';
import { EVERYONE_OPTION } from '../members/toggleFriend';
import type { GroupTextMessageOptions } from './types';

const GROUP_VIEW_EVENT = { action: 'VIEW' };

/**
 * Returns the `group_info` of an analytics event. Returns an empty object if the group does not
 * exist any more.
 */
export function getGroupAnalyticsProperties(groupId: string): { group_info?: object } {
  const group = getGroupById(groupId);
  // Callers spread the result into their event, so for a deleted group the event is still sent,
  // just without `group_info`.
  return group ? { group_info: buildGroupTrackInfo(group) } : {};
}

function getMentionedIds(text: string, members: GroupMember[]): string[] {
  // Keeps the order of `members`, because the index of a name is used below to find its member.
  const names = members.map(({ name }) => name.trim());
  const found = extractRoleMentions(text, [...names, EVERYONE_OPTION.name]);
  // Mentioning everyone yields all role ids, whatever else is mentioned. Otherwise each name gives
  // the first member with that name, so of two members called Mia only the first is reported. A
  // name that matches no member is dropped.
  const ids = found.includes(EVERYONE_OPTION.name)
    ? members.map(({ roleId }) => roleId)
    : found.flatMap((name) => members[names.indexOf(name)]?.roleId ?? []);
  // Removes repeats: with Mia as r1 and Leo as r2, the names Leo, Mia, Leo give r2, r1.
  return [...new Set(ids)];
}

const getGroupMembersAnalyticsProperties = (members: GroupMember[]): object => ({
  id: members.map(({ roleId }) => roleId).join(','),
  title: members.map(({ name }) => name).join(','),
  type: 'ROLE',
});

/**
 * Sends an analytics event with the type of a sent message and the members that it mentions, but
 * not its text.
 */
export function trackSentGroupMessage(
  { members, ...group }: ChatGroup,
  { id }: LocalMessage,
  text: string,
  type: MessageType,
  { topic, pageInfo }: GroupTextMessageOptions = {},
): void {
  // A tap is reported as text. The topic id is compared with `undefined` rather than tested for
  // truthiness, so an id of 0 is still sent, as "0".
  const properties: AnalyticsProperties = {
    content_info: { id, type: 'MESSAGE' },
    content_add_info: {
      type: type === MessageType.Tap ? MessageType.Text : type,
      id: topic?.id === undefined ? undefined : String(topic.id),
    },
    group_info: buildGroupTrackInfo(group),
  };
  const mentionedIds = getMentionedIds(text, members).join(',');
  // Without mentions the joined string is empty, and the field is left out.
  if (mentionedIds) properties.app_add_info = { id: mentionedIds, type: 'MENTION' };
  // A page given by the sender wins, such as the tapped member. Otherwise all members are joined
  // into one entry, for example id "r1,r2" and title "Mia,Leo". A group whose members are not
  // loaded gets no `page_info`.
  const page =
    pageInfo ?? (members.length > 0 ? getGroupMembersAnalyticsProperties(members) : undefined);
  if (page) properties.page_info = { ...page };
  sensorTrack.click('send_message', properties);
}

export function trackReceivedGroupMessage(groupId: string, { id, content }: LocalMessage): void {
  // The sender is read from the message's JSON content, since a group message stores its speaker
  // there. The time sent below is when the event is tracked, not the message's `createdAt`.
  const { groupSenderId, groupSenderName } = parseMessageContent(content);
  sensorTrack.track('receive_message', {
    event_info: GROUP_VIEW_EVENT,
    content_info: { id, type: 'MESSAGE', time: String(Date.now()) },
    content_add_info: { type: 'text' },
    ...getGroupAnalyticsProperties(groupId),
    page_info: { id: groupSenderId, title: groupSenderName, type: 'ROLE' },
  });
}

/** Sends only the kind of a `GroupReplyError`, because its message may contain a private reply. */
export const trackGroupReplyFailure = (groupId: string, error: unknown): void =>
  sensorTrack.track('receive_message_failed', {
    event_info: GROUP_VIEW_EVENT,
    content_info: {
      content:
        error instanceof GroupReplyError ? error.kind : getLoggableReason(error) || 'unknown',
      source: 'group_chat',
      time: String(Date.now()),
      type: 'MESSAGE',
    },
    ...getGroupAnalyticsProperties(groupId),
  });
