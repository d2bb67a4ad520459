/*
 * Exercises SearchResultLoader with a source that is built from a text, so that each test can
 * state its pages in a few letters. The tests start a search, ask for more pages and compare the
 * joined ids. They also let calls overlap, since the loader must drop pages of a search that has
 * been replaced or stopped.
 */
import type { LocalMessage } from '@/model';
import type { SearchPage } from '@/store/messages';
import { SearchResultLoader, type SearchSource } from './SearchResultLoader';

const message = (id: string): LocalMessage => ({ id, role: 'user', content: id, createdAt: 1 });

/**
 * Creates a search source from a text. Each word is a page, and each letter is the id of a
 * message. "x" is a message that creates no row, and "!" is a page that fails to load.
 */
function source(text: string, changes: Partial<SearchSource> = {}): SearchSource {
  const pages = text.split(' ');
  return {
    // Pages are found by the number in the cursor's id, and a call without a cursor reads page 0.
    // The last page returns no cursor, which ends the search.
    load: async (cursor) => {
      const index = Number(cursor?.id ?? 0);
      const ids = pages[index]!;
      if (ids === '!') throw new Error('locked');
      const hasMore = index + 1 < pages.length;
      const page: SearchPage = { messages: [...ids].map(message), hasMore };
      return hasMore ? { ...page, nextCursor: { createdAt: 1, id: `${index + 1}` } } : page;
    },
    // Counts every message except "x", so a page such as "xx" leaves the row count at 0 and makes
    // the loader go on.
    countRows: (messages) => messages.filter(({ id }) => id !== 'x').length,
    onFailure: jest.fn(),
    ...changes,
  };
}

const show = (pages: SearchResultLoader) =>
  pages
    .getResults()
    .messages.map(({ id }) => id)
    .join('');

// Of the two parallel calls, the second returns early because isLoadingMore is already set. "bc"
// adds just "c", as "b" is known. The final call has no cursor left.
test('loads one page after the other, each only once', async () => {
  const pages = new SearchResultLoader();
  await pages.start(source('ab bc d'));
  expect(show(pages)).toBe('ab');
  await Promise.all([pages.loadMore(), pages.loadMore()]);
  expect(show(pages)).toBe('abc');
  await pages.loadMore();
  await pages.loadMore();
  expect(show(pages)).toBe('abcd');
  expect(pages.getResults()).toMatchObject({ isLoadingMore: false, cursor: undefined });
});

test('loads further pages until there is a row to show', async () => {
  const pages = new SearchResultLoader();
  const onFirstPage = jest.fn();
  // A single start reads "x", "xx" and "a" in one loop, then stops at one row. Only the page
  // loaded without a cursor is reported to onFirstPage, hence one call.
  await pages.start(source('x xx a b', { onFirstPage }));
  expect(show(pages)).toBe('xa');
  expect(onFirstPage).toHaveBeenCalledTimes(1);
});

test('a page that fails does not remove the loaded messages', async () => {
  const pages = new SearchResultLoader();
  const brokenSource = source('a !');
  await pages.start(brokenSource);
  await pages.loadMore();
  expect(show(pages)).toBe('a');
  expect(brokenSource.onFailure).toHaveBeenLastCalledWith(expect.any(Error), false);
  const unavailableSource = source('!');
  await pages.start(unavailableSource);
  // toEqual treats an undefined cursor like an absent one, so the cursor need not be listed here.
  expect(pages.getResults()).toEqual({ messages: [], isLoading: false, isLoadingMore: false });
  expect(unavailableSource.onFailure).toHaveBeenLastCalledWith(expect.any(Error), true);
});

test('ignores results of an earlier search', async () => {
  const pages = new SearchResultLoader();
  const onFirstPage = jest.fn();
  const first = pages.start(source('a', { onFirstPage }));
  const second = pages.start(source('b'));
  await Promise.all([first, second]);
  expect(show(pages)).toBe('b');
  // The start has already emptied the list when stop is called, and stop leaves the results alone.
  // The list therefore stays empty when the page with "c" arrives and is ignored.
  const third = pages.start(source('c', { onFirstPage }));
  pages.stop();
  await third;
  expect(show(pages)).toBe('');
  expect(onFirstPage).not.toHaveBeenCalled();
});

// The source is the same object in both searches, so comparing sources could not tell them apart.
// The loader compares the object that each start creates, and so drops the late "b".
test('a restart with the same source ignores a page that was pending before', async () => {
  const pages = new SearchResultLoader();
  const letters = source('a b c');
  await pages.start(letters);
  const pending = pages.loadMore();
  await Promise.all([pages.start(letters), pending]);
  expect(show(pages)).toBe('a');
});
