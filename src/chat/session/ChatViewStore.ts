import type { SetStateAction } from 'react';
import type { LocalMessage } from '@/model';
import { sortMessagesByTime } from './sortMessagesByTime';
import type { ChatViewState } from './types';

const INITIAL_VIEW: ChatViewState = {
  messages: [],
  unreadMessageIds: [],
  messageIdsWaitingForUpload: [],
  // "streamed" means that no reply is in progress.
  status: 'streamed',
  isInitialLoading: true,
  hasMore: false,
  loadMoreLoading: false,
  loadMoreFailed: false,
  hasNewer: false,
  loadNewerLoading: false,
  syncStatus: 'idle',
  pendingCount: 0,
};

/**
 * Compares arrays by their items, so that reading a list again causes no re-render if nothing has
 * changed.
 */
const isSameValue = (a: unknown, b: unknown): boolean =>
  a === b ||
  (Array.isArray(a) &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((item, index) => item === b[index]));

/**
 * Holds what a chat screen shows. The screen re-renders after each change. After each `await`, call
 * `getView` again, since the view may have changed.
 */
export class ChatViewStore {
  private view = INITIAL_VIEW;
  private readonly listeners = new Set<() => void>();

  constructor(initialView: Partial<ChatViewState>) {
    this.change(initialView);
  }

  readonly getView = (): ChatViewState => this.view;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  /** Changes the view and re-renders the screen, unless all values stay the same. */
  change(changes: Partial<ChatViewState>): void {
    const newValues = { ...changes };
    // A message can arrive after newer messages, so sort the messages by time.
    if (changes.messages) newValues.messages = sortMessagesByTime(changes.messages);
    for (const field of Object.keys(newValues) as (keyof ChatViewState)[]) {
      // Keep the old array if the new array has the same items, so that effects that depend on the
      // array do not run again.
      if (isSameValue(newValues[field], this.view[field])) delete newValues[field];
    }
    if (Object.keys(newValues).length === 0) return;
    this.view = { ...this.view, ...newValues };
    this.listeners.forEach((listener) => listener());
  }

  readonly setMessages = (update: SetStateAction<LocalMessage[]>): void => {
    const messages = typeof update === 'function' ? update(this.view.messages) : update;
    this.change({ messages });
  };
}
