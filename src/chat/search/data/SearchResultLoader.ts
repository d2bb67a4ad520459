import type { LocalMessage } from '@/model';
import type { MessageCursor, SearchPage } from '@/store/messages';

export interface MessagePageLoader {
  load: (cursor?: MessageCursor) => Promise<SearchPage>;
  /**
   * Returns how many rows the list shows for the messages. Some messages have no row, so further
   * pages are loaded until there is a new row.
   */
  countRows: (messages: LocalMessage[]) => number;
  onFirstPage?: (page: SearchPage) => void;
  onFailure: (error: unknown, isFirstPage: boolean) => void;
}

export interface SearchResultLoaderState {
  /** Newest first. */
  messages: LocalMessage[];
  /** Whether the first page is loading. */
  isLoading: boolean;
  isLoadingMore: boolean;
  /** The position at which the next page starts. Undefined after the last page. */
  cursor?: MessageCursor;
}

const EMPTY_LOADER_STATE: SearchResultLoaderState = {
  messages: [],
  isLoading: false,
  isLoadingMore: false,
};

/**
 * A running search. Each call of `start` creates a new object, even for the same source, so that
 * `loadPage` can recognise and ignore the results of earlier searches.
 */
interface RunningSearch {
  source: MessagePageLoader;
}

type PageLoadOutcome =
  | { kind: 'loaded'; page: SearchPage }
  /** The search ended while the page was loading, so ignore the result. */
  | { kind: 'stopped' }
  /** The page failed to load. `onFailure` has already been called. */
  | { kind: 'failed' };

function append(known: LocalMessage[], more: LocalMessage[]): LocalMessage[] {
  const ids = new Set(known.map(({ id }) => id));
  return [...known, ...more.filter(({ id }) => !ids.has(id))];
}

/**
 * Loads search results from the device's database, page by page. Unlike React Query, also loads the
 * next page if a page adds no row to the list.
 */
export class SearchResultLoader {
  private state: SearchResultLoaderState;
  /** Undefined before the first search, and after `stop`. */
  private search?: RunningSearch;
  private readonly listeners = new Set<() => void>();

  constructor({ isLoading = false } = {}) {
    this.state = { ...EMPTY_LOADER_STATE, isLoading };
  }

  readonly getState = (): SearchResultLoaderState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /**
   * Replaces the messages with the first page of the source. If that page has no rows, also loads
   * further pages. Never rejects, since `onFailure` receives all errors.
   */
  async start(source: MessagePageLoader): Promise<void> {
    const search: RunningSearch = { source };
    this.search = search;
    this.set({ ...EMPTY_LOADER_STATE, isLoading: true });
    const outcome = await this.loadPage(search);
    if (outcome.kind === 'stopped') return;
    if (outcome.kind === 'failed') {
      this.set(EMPTY_LOADER_STATE);
      return;
    }
    this.add(outcome.page, { isLoading: false });
    source.onFirstPage?.(outcome.page);
    if (source.countRows(this.state.messages) === 0) await this.loadMore();
  }

  /** Loads further pages until the list gets at least one more row. Never rejects. */
  readonly loadMore = async (): Promise<void> => {
    const { search } = this;
    const { isLoading, isLoadingMore, cursor, messages } = this.state;
    if (!search || isLoading || isLoadingMore || !cursor) return;
    this.set({ ...this.state, isLoadingMore: true });
    const rowCountBefore = search.source.countRows(messages);
    const hasNewRow = () => search.source.countRows(this.state.messages) > rowCountBefore;
    while (this.state.cursor && !hasNewRow()) {
      const outcome = await this.loadPage(search, this.state.cursor);
      if (outcome.kind === 'stopped') return;
      if (outcome.kind === 'failed') break;
      this.add(outcome.page);
    }
    this.set({ ...this.state, isLoadingMore: false });
  };

  /**
   * Call this when the list is hidden, and `start` when it reappears. If the first page was still
   * loading, `isLoading` stays true, so that the list does not seem to be empty.
   */
  stop(): void {
    this.search = undefined;
    this.set({ ...this.state, isLoadingMore: false });
  }

  clear(): void {
    this.search = undefined;
    this.set(EMPTY_LOADER_STATE);
  }

  /** Loads a page. Without a cursor, loads the first page. Never rejects. */
  private async loadPage(search: RunningSearch, cursor?: MessageCursor): Promise<PageLoadOutcome> {
    const { source } = search;
    try {
      const page = await source.load(cursor);
      return this.search === search ? { kind: 'loaded', page } : { kind: 'stopped' };
    } catch (error) {
      if (this.search !== search) return { kind: 'stopped' };
      source.onFailure(error, cursor === undefined);
      return { kind: 'failed' };
    }
  }

  private add(
    { messages, hasMore, nextCursor }: SearchPage,
    changes?: Partial<SearchResultLoaderState>,
  ): void {
    this.set({
      ...this.state,
      messages: append(this.state.messages, messages),
      cursor: hasMore ? nextCursor : undefined,
      ...changes,
    });
  }

  private set(state: SearchResultLoaderState): void {
    this.state = state;
    this.listeners.forEach((listener) => listener());
  }
}
