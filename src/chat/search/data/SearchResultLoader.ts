import type { LocalMessage } from '@/model';
import type { MessageCursor, SearchPage } from '@/store/messages';

/** Where a search finds its messages. */
export interface SearchSource {
  /** Loads the page that starts at the cursor, by default the first page. */
  load: (cursor?: MessageCursor) => Promise<SearchPage>;
  /** Returns the number of list rows for the messages. By default, each message has one row. */
  countRows?: (messages: LocalMessage[]) => number;
  onFirstPage?: (page: SearchPage) => void;
  onFailure: (error: unknown, isFirstPage: boolean) => void;
}

export interface SearchResults {
  /** Newest first. */
  messages: LocalMessage[];
  /** Whether there is no result yet, because the search has not started or is still running. */
  isLoading: boolean;
  isLoadingMore: boolean;
  /** The position at which the next page starts. Undefined after the last page. */
  cursor?: MessageCursor;
}

const INITIAL_RESULTS: SearchResults = { messages: [], isLoading: true, isLoadingMore: false };

function append(known: LocalMessage[], more: LocalMessage[]): LocalMessage[] {
  const ids = new Set(known.map(({ id }) => id));
  return [...known, ...more.filter(({ id }) => !ids.has(id))];
}

/**
 * Loads search results from the device's database, page by page. If a page adds no row to the list,
 * also loads the next page, because the list asks for more only after it has grown.
 */
export class SearchResultLoader {
  private results = INITIAL_RESULTS;
  /**
   * The running search. Each call of `start` creates a new object, so that results of earlier
   * searches can be recognised and ignored. Undefined after `stop`.
   */
  private search?: { source: SearchSource };
  private readonly listeners = new Set<() => void>();

  readonly getResults = (): SearchResults => this.results;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Replaces the results with those of a new search. Never rejects. */
  async start(source: SearchSource): Promise<void> {
    this.search = { source };
    this.setResults(INITIAL_RESULTS);
    await this.loadUntilNewRow(this.search);
  }

  /** Does nothing while another page is loading, and after the last page. Never rejects. */
  readonly loadMore = async (): Promise<void> => {
    const { isLoading, isLoadingMore, cursor } = this.results;
    if (!this.search || isLoading || isLoadingMore || !cursor) return;
    this.setResults({ ...this.results, isLoadingMore: true });
    await this.loadUntilNewRow(this.search);
  };

  /** Ignores pages that are still loading. The results stay as they are until the next `start`. */
  stop(): void {
    this.search = undefined;
  }

  private async loadUntilNewRow(search: { source: SearchSource }): Promise<void> {
    const { load, countRows = (list) => list.length, onFirstPage, onFailure } = search.source;
    let { messages, cursor } = this.results;
    const rowCountBefore = countRows(messages);
    do {
      const isFirstPage = cursor === undefined;
      try {
        const page = await load(cursor);
        if (this.search !== search) return;
        messages = append(messages, page.messages);
        cursor = page.hasMore ? page.nextCursor : undefined;
        if (isFirstPage) onFirstPage?.(page);
      } catch (error) {
        if (this.search !== search) return;
        onFailure(error, isFirstPage);
        break;
      }
    } while (cursor && countRows(messages) <= rowCountBefore);
    this.setResults({ messages, cursor, isLoading: false, isLoadingMore: false });
  }

  private setResults(results: SearchResults): void {
    this.results = results;
    this.listeners.forEach((listener) => listener());
  }
}
