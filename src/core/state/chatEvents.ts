import { atom } from 'jotai';
import type { EndedCall, GiftParams, RedPacketUpdate, TransferUpdate } from '@/model';
import { createAtomResetOnSignOut } from './accountState';

/*
 * Events from other screens that belong in a chat, such as a transfer of money. The chat session
 * subscribes to these atoms, stores each event as a message, and then removes the event from its
 * atom.
 */

/**
 * Creates an atom with a queue of events. Setting the atom to an event adds the event to the queue,
 * and setting it to null empties the queue.
 */
function createEventQueueAtom<Event>() {
  const eventsAtom = createAtomResetOnSignOut<Event[]>([]);
  return atom(
    (get) => (get(eventsAtom).length > 0 ? get(eventsAtom) : null),
    (_get, set, newEvent: Event | null) =>
      set(eventsAtom, (events) => (newEvent ? [...events, newEvent] : [])),
  );
}

/** Finished calls that are not stored as messages yet. */
export const callParamsAtom = createEventQueueAtom<EndedCall>();
/** Purchased gifts that are not stored as messages yet. */
export const giftParamsAtom = createEventQueueAtom<GiftParams>();
export const transferParamsAtom = createAtomResetOnSignOut<TransferUpdate | null>(null);
export const redPacketParamsAtom = createAtomResetOnSignOut<RedPacketUpdate | null>(null);
