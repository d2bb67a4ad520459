import { EventEmitter } from 'eventemitter3';
import type { LocalMessage } from '@/model';

export * from './changeAtOnce';
export * from './inTurn';
export * from './signals';

/** What the rooms tell each other without calling each other. */
export const EVENTS = {
  /** A role wrote unasked, whether the user has blocked it or not. */
  BLOCKED_MESSAGE_NEW: 'blocked_message:new',
  /** The session ended and its data is cleared; the message database is made anew after this. */
  LOGOUT: 'user:logout',
  DATABASE_REINIT: 'database:reinit',
  /** The contacts are as current as they get, also when offline. */
  CONTACTS_INITIALIZED: 'contacts:initialized',
  KV_MIGRATION_COMPLETED: 'migration:kv_completed',
  /**
   * Comes after the first try to bind the chats, and whenever one is bound later. Who starts later
   * reads `getBindCidReadyEmitted`.
   */
  BIND_CID_READY: 'bind_cid:ready',
} as const;

interface EventPayloads {
  'blocked_message:new': [{ contactId: string; newMessages: LocalMessage[] }];
  'user:logout': [];
  'database:reinit': [];
  'contacts:initialized': [];
  'migration:kv_completed': [];
  'bind_cid:ready': [];
}

/** An emit runs the synchronous part of every listener before it returns. */
export const appEvents = new EventEmitter<EventPayloads>();

/** Listens until the returned function is called. */
export function listen<E extends keyof EventPayloads>(
  event: E,
  listener: (...args: EventPayloads[E]) => void,
): () => void {
  const on = listener as EventEmitter.EventListener<EventPayloads, E>;
  appEvents.on(event, on);
  return () => {
    appEvents.off(event, on);
  };
}
