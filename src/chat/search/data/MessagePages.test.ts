/*
 * Runs MessagePages against a scripted source instead of the message store. A short text describes
 * the pages, the source serves them through cursors, and the tests compare the joined ids of the
 * loaded messages. Covered are the order of pages, duplicates, pages without rows, failures, and
 * searches that are replaced or cleared while they load.
 */
import type { LocalMessage } from '@/model';
import type { SearchPage } from '@/store/messages';
import { MessagePages, type MessageSource } from './MessagePages';

const message = (id: string): LocalMessage => ({ id, role: 'user', content: id, createdAt: 1 });

/** Each page is a word of ids; an "x" makes no row, a "!" fails. */
function source(text: string, changes: Partial<MessageSource> = {}): MessageSource {
  const pages = text.split(' ');
  return {
    // The cursor's id carries the index of the next page as a string. For "ab bc d", the first
    // call has no cursor and reads "ab", then id "1" leads to "bc".
    load: async (cursor) => {
      const index = Number(cursor?.id ?? 0);
      const ids = pages[index]!;
      if (ids === '!') throw new Error('locked');
      const hasMore = index + 1 < pages.length;
      const page: SearchPage = { messages: [...ids].map(message), hasMore };
      return hasMore ? { ...page, nextCursor: { createdAt: 1, id: `${index + 1}` } } : page;
    },
    countRows: (messages) => messages.filter(({ id }) => id !== 'x').length,
    onFailure: jest.fn(),
    ...changes,
  };
}

const show = (pages: MessagePages) =>
  pages
    .getState()
    .messages.map(({ id }) => id)
    .join('');

// The two simultaneous calls load only "bc", because the first sets isLoadingMore before it waits
// and the second then returns. The repeated "b" is dropped, which gives "abc". The last call finds
// no cursor and does nothing.
test('pages follow each other, none of them twice', async () => {
  const pages = new MessagePages();
  await pages.start(source('ab bc d'));
  expect(show(pages)).toBe('ab');
  await Promise.all([pages.loadMore(), pages.loadMore()]);
  expect(show(pages)).toBe('abc');
  await pages.loadMore();
  await pages.loadMore();
  expect(show(pages)).toBe('abcd');
  expect(pages.getState()).toMatchObject({ isLoadingMore: false, cursor: undefined });
});

// "x" gives no row, so start calls loadMore, which passes "xx" and stops at "a", the first page
// that raises the row count. "b" stays unloaded.
test('while nothing can be shown, the search goes on by itself', async () => {
  const pages = new MessagePages();
  const onFirstPage = jest.fn(() => expect(pages.getState().isLoading).toBe(false));
  await pages.start(source('x xx a b', { onFirstPage }));
  expect(show(pages)).toBe('xa');
  expect(onFirstPage).toHaveBeenCalledTimes(1);
});

test('a failure keeps what is there', async () => {
  const pages = new MessagePages();
  const broken = source('a !');
  await pages.start(broken);
  await pages.loadMore();
  expect(show(pages)).toBe('a');
  expect(broken.onFailure).toHaveBeenLastCalledWith(expect.any(Error), false);
  const worse = source('!');
  await pages.start(worse);
  expect(pages.getState()).toEqual({ messages: [], isLoading: false, isLoadingMore: false });
  expect(worse.onFailure).toHaveBeenLastCalledWith(expect.any(Error), true);
});

// Starting or clearing aborts the signal of the running search before its page arrives, so neither
// its messages nor its onFirstPage call get through.
test('answers to an earlier search are dropped', async () => {
  const pages = new MessagePages();
  const onFirstPage = jest.fn();
  const first = pages.start(source('a', { onFirstPage }));
  const second = pages.start(source('b'));
  await Promise.all([first, second]);
  expect(show(pages)).toBe('b');
  const third = pages.start(source('c', { onFirstPage }));
  pages.clear();
  await third;
  expect(pages.getState()).toMatchObject({ messages: [], isLoading: false });
  expect(onFirstPage).not.toHaveBeenCalled();
});
