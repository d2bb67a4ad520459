import type { LocalMessage } from '@/model';
import type { MessageCursor, SearchPage } from '@/store/messages';

export interface MessageSource {
  load: (cursor?: MessageCursor) => Promise<SearchPage>;
  /**
   * Returns the number of rows that the list needs for the messages. If a page needs no rows, the
   * next page is loaded immediately.
   */
  countRows: (messages: LocalMessage[]) => number;
  onFirstPage?: (page: SearchPage) => void;
  onFailure: (error: unknown, isFirstPage: boolean) => void;
}

export interface MessagePagesState {
  /** The messages, newest first. */
  messages: LocalMessage[];
  /** Whether the first page is loading. */
  isLoading: boolean;
  isLoadingMore: boolean;
  /** The position at which the next page starts. Undefined after the last page. */
  cursor?: MessageCursor;
}

const EMPTY_PAGES: MessagePagesState = { messages: [], isLoading: false, isLoadingMore: false };

function append(known: LocalMessage[], more: LocalMessage[]): LocalMessage[] {
  const ids = new Set(known.map(({ id }) => id));
  return [...known, ...more.filter(({ id }) => !ids.has(id))];
}

/**
 * Loads search results page by page. A new search discards the pending requests of the previous
 * search. If a page fails to load, the loaded messages are kept.
 */
export class MessagePages {
  private state: MessagePagesState;
  private search?: { source: MessageSource; controller: AbortController };
  private readonly listeners = new Set<() => void>();

  constructor({ isLoading = false } = {}) {
    this.state = { ...EMPTY_PAGES, isLoading };
  }

  readonly getState = (): MessagePagesState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  async start(source: MessageSource): Promise<void> {
    this.stop();
    const controller = new AbortController();
    const { signal } = controller;
    this.search = { source, controller };
    this.set({ ...EMPTY_PAGES, isLoading: true });
    try {
      const page = await source.load();
      if (signal.aborted) return;
      this.add(page, { isLoading: false });
      source.onFirstPage?.(page);
    } catch (error) {
      if (signal.aborted) return;
      this.set(EMPTY_PAGES);
      source.onFailure(error, true);
    }
    if (source.countRows(this.state.messages) === 0) await this.loadMore();
  }

  readonly loadMore = async (): Promise<void> => {
    const { search, state } = this;
    if (!search || state.isLoading || state.isLoadingMore || !state.cursor) return;
    const { source, controller } = search;
    const { signal } = controller;
    this.set({ ...state, isLoadingMore: true });
    const rowCount = source.countRows(state.messages);
    try {
      while (this.state.cursor && source.countRows(this.state.messages) <= rowCount) {
        const page = await source.load(this.state.cursor);
        if (signal.aborted) return;
        this.add(page);
      }
    } catch (error) {
      if (signal.aborted) return;
      source.onFailure(error, false);
    }
    this.set({ ...this.state, isLoadingMore: false });
  };

  /** Discards pending requests, but keeps the loaded messages. */
  stop(): void {
    this.search?.controller.abort();
    this.search = undefined;
  }

  clear(): void {
    this.stop();
    this.set(EMPTY_PAGES);
  }

  private add(
    { messages, hasMore, nextCursor }: SearchPage,
    changes?: Partial<MessagePagesState>,
  ): void {
    this.set({
      ...this.state,
      messages: append(this.state.messages, messages),
      cursor: hasMore ? nextCursor : undefined,
      ...changes,
    });
  }

  private set(state: MessagePagesState): void {
    this.state = state;
    this.listeners.forEach((listener) => listener());
  }
}
