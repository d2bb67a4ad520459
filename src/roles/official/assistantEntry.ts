import { getServerTime } from '@/core/api/serverTime';
import type { Contact, LastMessageInfo } from '@/model';
import { getAnnouncementListPreview } from '../unread/actionPreviews';
import type { AnnouncementItem } from './announcementItems';

export const getOfficialAnnouncementLastMessage = ({ title, content }: AnnouncementItem): string =>
  getAnnouncementListPreview(title, content) || content;

interface AnnouncementTimeOptions {
  latest: AnnouncementItem;
  currentMessage?: string;
  currentTime?: number;
  now?: number;
}

/**
 * Returns the time at which this device first showed the latest announcement. A change of the app's
 * language changes the announcement's text, but not this time.
 */
export function resolveOfficialAnnouncementListTime({
  latest,
  currentMessage,
  currentTime,
  now = getServerTime(),
}: AnnouncementTimeOptions): number {
  if (!currentMessage || !currentTime || currentTime === latest.createdAt) return now;
  const isAlreadyShown =
    currentMessage === getOfficialAnnouncementLastMessage(latest) || currentTime > latest.createdAt;
  return isAlreadyShown ? currentTime : now;
}

export const buildOfficialAnnouncementPreview = (
  item: AnnouncementItem,
  lastMessageTime: number,
): Required<LastMessageInfo> => ({
  lastMessage: getOfficialAnnouncementLastMessage(item),
  lastMessageTime,
  lastMessageRole: 'assistant',
  lastMessageType: 'text',
});

/**
 * Adds the assistant to the contacts, or updates its preview, which shows the latest announcement.
 */
export function upsertOfficialAnnouncementContact(
  contacts: Contact[],
  latest: AnnouncementItem,
  assistant: Contact,
  { now }: { now?: number } = {},
): Contact[] {
  const entry = contacts.find(({ id }) => id === assistant.id);
  const time = resolveOfficialAnnouncementListTime({
    latest,
    currentMessage: entry?.lastMessage,
    currentTime: entry?.lastMessageTime,
    now,
  });
  const preview = buildOfficialAnnouncementPreview(latest, time);
  if (!entry) return [{ ...assistant, ...preview }, ...contacts];
  const isUpToDate = (Object.keys(preview) as (keyof LastMessageInfo)[]).every(
    (field) => entry[field] === preview[field],
  );
  if (isUpToDate) return contacts;
  return contacts.map((contact) => (contact === entry ? { ...entry, ...preview } : contact));
}

/**
 * Shows the latest announcement as the official assistant's preview in the list of chats. If the
 * user has removed the assistant, adds the assistant again only if there is an unread announcement.
 */
export const syncOfficialAnnouncementContact = (
  contacts: Contact[],
  latest: AnnouncementItem | undefined,
  assistant: Contact,
  hasUnread: boolean,
  options?: { now?: number },
): Contact[] =>
  latest && (hasUnread || contacts.some(({ id }) => id === assistant.id))
    ? upsertOfficialAnnouncementContact(contacts, latest, assistant, options)
    : contacts;
