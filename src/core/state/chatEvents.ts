import { atom } from 'jotai';
import type { CallParams, GiftParams, RedPacketParams, TransferParams } from '@/model';
import { accountAtom } from './accountState';

/*
 * Events from other screens that belong in a chat, such as a transfer of money. The chat session
 * subscribes to these atoms, stores each event as a message, and then removes the event from its
 * atom.
 */

/**
 * Creates an atom with a queue of events, because several events can happen before they are stored.
 * Setting the atom to an event adds that event to the queue. Setting it to null removes all events.
 * Reading it returns the events as a list, or null if there are none.
 */
function createEventQueueAtom<Event>() {
  const eventsAtom = accountAtom<Event[]>([]);
  return atom(
    (get) => (get(eventsAtom).length > 0 ? get(eventsAtom) : null),
    (_get, set, newEvent: Event | null) =>
      set(eventsAtom, (events) => (newEvent ? [...events, newEvent] : [])),
  );
}

/** Finished calls that are not stored as messages yet. */
export const callParamsAtom = createEventQueueAtom<CallParams>();
/** Purchased gifts that are not stored as messages yet. */
export const giftParamsAtom = createEventQueueAtom<GiftParams>();
export const transferParamsAtom = accountAtom<TransferParams | null>(null);
export const redPacketParamsAtom = accountAtom<RedPacketParams | null>(null);
