import { EventEmitter } from 'eventemitter3';
import type { LocalMessage } from '@/model';
import { runAllDespiteErrors } from '../diagnostics/runAllDespiteErrors';

export * from './updateOptimistically';
export * from './sendInOrderPerRecord';
export * from './signals';

/** Events by which parts of the app communicate without importing each other. */
export const EVENTS = {
  /**
   * A role has sent messages without being asked. Despite the event's name, the role need not be
   * blocked.
   */
  BLOCKED_MESSAGE_NEW: 'blocked_message:new',
  /**
   * The session has ended, and its data was deleted, except for the message database. The database
   * is deleted right after this event.
   */
  LOGOUT: 'user:logout',
  DATABASE_REINIT: 'database:reinit',
  /**
   * The user tries again to load a chat, or returns to the app. If the message database could not
   * be opened, the app tries to open it again.
   */
  DATABASE_RETRY: 'database:retry',
  /** The contacts were loaded from the server, or loading them has failed. */
  CONTACTS_INITIALIZED: 'contacts:initialized',
  /** The message database is ready. To listen to this event, use `onMessageDatabaseReady`. */
  KV_MIGRATION_COMPLETED: 'migration:kv_completed',
  /**
   * The first attempt to fetch the chats' conversation ids (`cid`) has succeeded or failed, or a
   * later attempt has found missing ids. `hasFirstCidFetchEnded` returns whether the event was
   * already emitted.
   */
  BIND_CID_READY: 'bind_cid:ready',
} as const;

interface EventPayloads {
  'blocked_message:new': [{ contactId: string; newMessages: LocalMessage[] }];
  'user:logout': [];
  'database:reinit': [];
  'database:retry': [];
  'contacts:initialized': [];
  'migration:kv_completed': [];
  'bind_cid:ready': [];
}

/** Events for the whole app. `emit` calls all listeners immediately, before it returns. */
export const appEvents = new EventEmitter<EventPayloads>();

/**
 * Adds a listener, and returns a function that removes it. If the listener throws, the error is
 * reported, and the other listeners still run.
 */
export function listenToEvent<E extends keyof EventPayloads>(
  event: E,
  listener: (...args: EventPayloads[E]) => void,
): () => void {
  const safeListener = (...args: EventPayloads[E]) =>
    runAllDespiteErrors([() => listener(...args)], { module: 'events', operation: event });
  // The cast is necessary, because TypeScript does not recognise that `safeListener` has the type
  // that the library expects.
  const typedListener = safeListener as EventEmitter.EventListener<EventPayloads, E>;
  appEvents.on(event, typedListener);
  return () => {
    appEvents.off(event, typedListener);
  };
}

/**
 * Calls the listener each time the message database is ready: it is open, and contains the chats of
 * earlier app versions. Returns a function that removes the listener.
 */
export const onMessageDatabaseReady = (listener: () => void): (() => void) =>
  listenToEvent(EVENTS.KV_MIGRATION_COMPLETED, listener);
