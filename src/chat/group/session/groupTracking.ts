import { MessageType } from '@/ai';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { getGroupById } from '@/core/state';
import type { ChatGroup, GroupMember, LocalMessage } from '@/model';
import { extractRoleMentions } from '../../composer/mentions/roleMentions';
import { GroupReplyError } from '../director';
import { EVERYONE } from '../members/toggleFriend';
import type { GroupRoundMessage } from '../rounds';
import type { GroupSubmitOptions } from './types';

const VIEW = { action: 'VIEW' };

/** The `group_info` of an event, while the group is known. */
export function describePlace(groupId: string): { group_info?: object } {
  const group = getGroupById(groupId);
  return group ? { group_info: buildGroupTrackInfo(group) } : {};
}

function getMentionedIds(text: string, members: GroupMember[]): string[] {
  const names = members.map(({ name }) => name.trim());
  const found = extractRoleMentions(text, [...names, EVERYONE.name]);
  const ids = found.includes(EVERYONE.name)
    ? members.map(({ roleId }) => roleId)
    : found.flatMap((name) => members[names.indexOf(name)]?.roleId ?? []);
  return [...new Set(ids)];
}

const describeMembers = (members: GroupMember[]): object => ({
  id: members.map(({ roleId }) => roleId).join(','),
  title: members.map(({ name }) => name).join(','),
  type: 'ROLE',
});

/** What kind of message was sent and whom it mentions, and none of its words. */
export function trackGroupSend(
  { members, ...group }: ChatGroup,
  { id }: LocalMessage,
  text: string,
  type: MessageType,
  { topic, pageInfo }: GroupSubmitOptions = {},
): void {
  const mentioned = getMentionedIds(text, members).join(',');
  const page = pageInfo ?? (members.length > 0 ? describeMembers(members) : undefined);
  sensorTrack.click('send_message', {
    content_info: { id, type: 'MESSAGE' },
    content_add_info: {
      type: type === MessageType.Tap ? MessageType.Text : type,
      ...(topic?.id !== undefined && { id: String(topic.id) }),
    },
    ...(mentioned && { app_add_info: { id: mentioned, type: 'MENTION' } }),
    group_info: buildGroupTrackInfo(group),
    ...(page && { page_info: { ...page } }),
  });
}

export const trackReceived = (
  groupId: string,
  { id }: LocalMessage,
  { senderId, senderName }: GroupRoundMessage,
): void =>
  sensorTrack.track('receive_message', {
    event_info: VIEW,
    content_info: { id, type: 'MESSAGE', time: String(Date.now()) },
    content_add_info: { type: 'text' },
    ...describePlace(groupId),
    page_info: { id: senderId, title: senderName, type: 'ROLE' },
  });

/** A reply that could not be read is the user's business: only its kind is told. */
export const trackRoundFailure = (groupId: string, error: unknown): void =>
  sensorTrack.track('receive_message_failed', {
    event_info: VIEW,
    content_info: {
      content:
        error instanceof GroupReplyError
          ? error.kind
          : (error as Error | null)?.message || 'unknown',
      source: 'group_chat',
      time: String(Date.now()),
      type: 'MESSAGE',
    },
    ...describePlace(groupId),
  });
