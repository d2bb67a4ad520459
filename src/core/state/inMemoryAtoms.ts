import { atom } from 'jotai';
import type { Contact, FavoriteItem, QuotedMessage, UnreadEntry } from '@/model';
import { createAtomResetOnSignOut } from './accountState';

/*
 * The atoms that are kept in memory only. Signing out resets each `createAtomResetOnSignOut`, but
 * no plain `atom`. `atoms.ts` contains the atoms that are stored.
 */

// Atoms for the list of chats

/** The badge of the Messages tab. Undefined if there are no unread messages. */
export const tabBarBadgeAtom = createAtomResetOnSignOut<number | string | undefined>(undefined);
/** The number of unread messages in each chat. */
export const unreadAtom = createAtomResetOnSignOut<UnreadEntry[]>([]);
/**
 * Whether another browser tab is using the message database. Only one tab can use the database at a
 * time. While this is true, this tab shows only a notice.
 */
export const isAppOpenInOtherBrowserTabAtom = atom(false);

// Atoms for the open chat and its messages

/** The id of the chat that is open on the screen. */
export const activeChatContactIdAtom = createAtomResetOnSignOut<string | null>(null);
/**
 * For each chat with new messages, their number and the id of the first one. The chat shows a
 * divider above this message.
 */
export const unreadDividerCountAtom = createAtomResetOnSignOut<
  Record<string, { count: number; firstMessageId?: string }>
>({});
/**
 * The translations of messages, and the states of the requests for them, by message id. These
 * entries can stay after a sign-out, because the messages of other accounts have other ids.
 */
export const messageTranslationsAtom = atom<Record<string, string>>({});
export const translationStateAtom = atom<Record<string, 'loading' | 'error'>>({});
/** The ids of the voice messages whose transcript is shown. */
export const showVoiceTextAtom = createAtomResetOnSignOut<string[]>([]);
/** The topic that the user has chosen for the next message, as received from the server. */
export const selectedTopicAtom = createAtomResetOnSignOut<{
  content?: string;
  [field: string]: unknown;
} | null>(null);
export const editModalAtom = createAtomResetOnSignOut<{
  visible: boolean;
  /** The text before editing. */
  content: string;
  msgId: string;
  /** The message that is quoted in the edited message. Editing keeps this quote. */
  quotedMessage?: QuotedMessage;
}>({ visible: false, content: '', msgId: '' });
/**
 * The time of the user's last nudge to each role, by the role's id. The code also calls a nudge
 * "tap".
 */
export const lastTapTimestampAtom = createAtomResetOnSignOut<Record<string, number>>({});
export const favoritesAtom = createAtomResetOnSignOut<FavoriteItem[]>([]);

// Atoms for the role editor

/**
 * The role whose background images the user edits on the screen that opens next. When that screen
 * closes, it calls `onClose` with the images.
 */
export const roleBackgroundsAtom = createAtomResetOnSignOut<{
  role: Contact;
  onClose: (images: string[]) => void;
} | null>(null);
/**
 * The photos that the user has picked for a role's background, and crops or removes on the screen
 * that opens next. If the user saves them, that screen calls `onSave` with the remaining photos.
 */
export const pickedPhotosAtom = createAtomResetOnSignOut<{
  uris: string[];
  onSave: (uris: string[]) => void;
} | null>(null);
/** The URI of the sound that plays on the screen for cloning a voice. */
export const currentPlayingCustomVoiceAtom = createAtomResetOnSignOut<string | null>(null);

// Atoms for purchases and the account

/**
 * The quantity of each gift in the cart, by product id. This is a map, because it keeps the order
 * in which the gifts were added. An object would sort numeric ids.
 */
export const giftCartAtom = createAtomResetOnSignOut<ReadonlyMap<string, number>>(new Map());
/**
 * Set to true when the balance is too low for a purchase. This has no effect yet, because no screen
 * reads the value.
 */
export const chargePopupAtom = createAtomResetOnSignOut(false);
export const bindPhoneModalVisibleAtom = createAtomResetOnSignOut(false);
