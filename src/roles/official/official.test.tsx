import { notifyManager, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, getContacts, setContacts, SyncStorage, unreadAtom } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { parseAnnouncementSendTime, toAnnouncementItems } from './announcementItems';
import { upsertOfficialAnnouncementContact } from './assistantEntry';
import { getUnreadAnnouncements, markOfficialAnnouncementsRead } from './unreadAnnouncements';
import { useOfficialAnnouncementUnread } from './useOfficialAnnouncementUnread';

jest.mock('@/core/api', () => ({ apiClient: { get: jest.fn() } }));
const get = jest.mocked(apiClient.get);

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

notifyManager.setScheduler((notify) => notify());
queryClient.setDefaultOptions({ queries: { retry: false } });

afterEach(() => queryClient.clear());

beforeEach(() => {
  SyncStorage.getAllKeys().forEach(SyncStorage.removeItem);
  setContacts(() => [{ id: 'a', name: 'A' }]);
  atomStore.set(unreadAtom, []);
});

it.each([
  [1_700_000_000, 1_700_000_000_000],
  ['1700000000', 1_700_000_000_000],
  [1_700_000_000_000, 1_700_000_000_000],
  ['2026-09-01T09:00:00Z', Date.UTC(2026, 8, 1, 9)],
  ['', 0],
  ['soon', 0],
  [null, 0],
])('parses the time %j as %d', (time, milliseconds) => {
  expect(parseAnnouncementSendTime(time)).toBe(milliseconds);
});

it('sorts the announcements and finds their images', () => {
  const items = toAnnouncementItems([
    { id: 'old', sendTime: 1, listImageUrl: ' list ', detailImageUrls: [' ', null] },
    { id: ' ' },
    { id: 'new', sendTime: 2, detailImageUrls: ['x', ' x ', 'y'] },
  ]);
  expect(items.map(({ id, imageUrls }) => [id, imageUrls])).toEqual([
    ['new', ['x', 'y']],
    ['old', ['list']],
  ]);
});

it('does not count scheduled announcements', () => {
  const now = 1_700_000_000_000;
  const items = toAnnouncementItems(
    [2000, 500, 0, -1000].map((scheduled) => ({
      id: String(scheduled),
      sendTime: now + scheduled,
    })),
  );
  const unread = getUnreadAnnouncements(items, now - 1000, now);
  expect(unread.map(({ id }) => id)).toEqual(['500', '0']);
});

it('adds the assistant with an announcement, and after its removal only with a new one', async () => {
  const newAnnouncement = (...times: number[]) => ({
    announcements: times.map((time) => ({ id: String(time), title: `N${time}`, sendTime: time })),
  });
  const reload = () =>
    act(() => queryClient.refetchQueries({ queryKey: [queryKeys.officialChat] }));
  get.mockResolvedValue(newAnnouncement(1, 2));
  const { rerender } = renderHook(useOfficialAnnouncementUnread, {
    wrapper,
    initialProps: { markAsRead: false },
  });
  await waitFor(() => expect(getContacts()).toHaveLength(2));
  const [assistant] = getContacts();
  expect(assistant).toMatchObject({ id: OFFICIAL_ASSISTANT_ID, lastMessage: 'N2' });
  expect(Date.now() - assistant!.lastMessageTime!).toBeLessThan(10_000);
  expect(atomStore.get(unreadAtom)).toEqual([{ contactId: OFFICIAL_ASSISTANT_ID, count: 2 }]);

  rerender({ markAsRead: true });
  expect(atomStore.get(unreadAtom)).toEqual([]);
  act(() => {
    setContacts(([, ...roles]) => [{ ...assistant!, lastMessage: 'Old' }, ...roles]);
    atomStore.set(unreadAtom, [{ contactId: OFFICIAL_ASSISTANT_ID, count: 1 }]);
  });
  expect(atomStore.get(unreadAtom)).toEqual([]);
  act(() => setContacts(([, ...roles]) => [assistant!, ...roles]));
  rerender({ markAsRead: false });
  expect(getContacts()[0]).toBe(assistant);

  act(() => setContacts((contacts) => contacts.slice(1)));
  await reload();
  expect(getContacts()).toHaveLength(1);
  get.mockResolvedValue(newAnnouncement(1, 2, 3));
  await reload();
  expect(getContacts()[0]).toMatchObject({ id: OFFICIAL_ASSISTANT_ID, lastMessage: 'N3' });
  expect(atomStore.get(unreadAtom)).toEqual([{ contactId: OFFICIAL_ASSISTANT_ID, count: 1 }]);

  get.mockResolvedValue({ announcements: [{ id: '3', title: 'Kabar', sendTime: 3 }] });
  await act(() => i18n.changeLanguage('ind'));
  await waitFor(() => expect(getContacts()[0]!.lastMessage).toBe('Kabar'));
  await act(() => i18n.changeLanguage('en'));
});

it.each(['first', 'second'])(
  'fetches the texts again if the language changes during the %s request',
  async (request) => {
    const respondWith = (title: string) => ({ announcements: [{ id: '1', title, sendTime: 1 }] });
    let endRequest = (_response: unknown) => {};
    if (request === 'second') get.mockResolvedValueOnce(respondWith('News'));
    get.mockReturnValueOnce(new Promise((resolve) => (endRequest = resolve)));
    get.mockResolvedValue(respondWith('Kabar'));
    const { result } = renderHook(() => useOfficialAnnouncementUnread(), { wrapper });
    if (request === 'second') {
      await waitFor(() => expect(result.current.isSuccess).toBe(true));
      act(() => void result.current.refetch());
    }
    await act(() => i18n.changeLanguage('ind'));
    await act(async () => endRequest(respondWith('News')));
    await waitFor(() => expect(result.current.announcements[0]?.title).toBe('Kabar'));
    await act(() => i18n.changeLanguage('en'));
  },
);

it.each([
  ['keeps its time after a change of language', 'Kabar', 10, 50],
  ['gets a new time with another announcement', 'Kabar', 60, 99],
  ['keeps the time at which the announcement was first shown', 'News', 60, 50],
  ['does not show the time of the announcement itself', 'News', 50, 99],
])('the assistant in the list of chats %s', (_, title, createdAt, time) => {
  const entry = { id: OFFICIAL_ASSISTANT_ID, name: 'A', lastMessage: 'News', lastMessageTime: 50 };
  const [latest] = toAnnouncementItems([{ id: 'a', title }]);
  const contacts = [{ id: 'a', name: 'A' }, entry];
  const newAnnouncement = { ...latest!, createdAt };
  const [, shown] = upsertOfficialAnnouncementContact(contacts, newAnnouncement, entry, {
    now: 99,
  });
  expect(shown).toMatchObject({ lastMessage: title, lastMessageTime: time });
});

it('changes nothing if the announcements cannot be fetched', async () => {
  get.mockRejectedValue(new Error('offline'));
  const { result } = renderHook(() => useOfficialAnnouncementUnread({ markAsRead: true }), {
    wrapper,
  });
  atomStore.set(unreadAtom, [{ contactId: OFFICIAL_ASSISTANT_ID, count: 1 }]);
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  expect(atomStore.get(unreadAtom)).toHaveLength(1);
  markOfficialAnnouncementsRead([]);
  expect(SyncStorage.getItem('official_announcements_last_read_at')).toBeNull();
});
