import type { LocalMessage } from '@/model';
import type { MessageCursor, SearchPage } from '@/store/messages';

export interface MessageSource {
  load: (cursor?: MessageCursor) => Promise<SearchPage>;
  /** How many rows the messages make. While a page adds none, the next one follows by itself. */
  countRows: (messages: LocalMessage[]) => number;
  onFirstPage?: (page: SearchPage) => void;
  onFailure: (error: unknown, isFirstPage: boolean) => void;
}

export interface PagesState {
  /** Newest first. */
  messages: LocalMessage[];
  /** The first page is on its way. */
  isLoading: boolean;
  isLoadingMore: boolean;
  /** Only when there is more. */
  cursor?: MessageCursor;
}

const EMPTY: PagesState = { messages: [], isLoading: false, isLoadingMore: false };

function append(known: LocalMessage[], more: LocalMessage[]): LocalMessage[] {
  const ids = new Set(known.map(({ id }) => id));
  return [...known, ...more.filter(({ id }) => !ids.has(id))];
}

/** The messages that a search finds, page by page. Each start drops what was on its way before. */
export class MessagePages {
  private state: PagesState;
  private source?: MessageSource;
  private readonly listeners = new Set<() => void>();

  constructor({ isLoading = false } = {}) {
    this.state = { ...EMPTY, isLoading };
  }

  readonly getState = (): PagesState => this.state;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  async start(source: MessageSource): Promise<void> {
    this.source = source;
    this.set({ ...EMPTY, isLoading: true });
    try {
      const page = await source.load();
      if (this.source !== source) return;
      this.add(page, { isLoading: false });
      source.onFirstPage?.(page);
    } catch (error) {
      if (this.source !== source) return;
      this.set(EMPTY);
      source.onFailure(error, true);
    }
    if (source.countRows(this.state.messages) === 0) await this.loadMore();
  }

  readonly loadMore = async (): Promise<void> => {
    const { source, state } = this;
    if (!source || state.isLoading || state.isLoadingMore || !state.cursor) return;
    this.set({ ...state, isLoadingMore: true });
    const known = source.countRows(state.messages);
    try {
      while (this.state.cursor && source.countRows(this.state.messages) <= known) {
        const page = await source.load(this.state.cursor);
        if (this.source !== source) return;
        this.add(page);
      }
    } catch (error) {
      if (this.source !== source) return;
      source.onFailure(error, false);
    }
    this.set({ ...this.state, isLoadingMore: false });
  };

  /** Keeps what is there, and takes no more. */
  stop(): void {
    this.source = undefined;
  }

  clear(): void {
    this.stop();
    this.set(EMPTY);
  }

  private add({ messages, hasMore, nextCursor }: SearchPage, changes?: Partial<PagesState>): void {
    this.set({
      ...this.state,
      messages: append(this.state.messages, messages),
      cursor: hasMore ? nextCursor : undefined,
      ...changes,
    });
  }

  private set(state: PagesState): void {
    this.state = state;
    this.listeners.forEach((listener) => listener());
  }
}
