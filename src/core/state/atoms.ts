import { atom } from 'jotai';
import type {
  CallParams,
  ChatConfig,
  Contact,
  FavoriteItem,
  GiftParams,
  LoginType,
  MomentDraft,
  MomentFriend,
  MomentItem,
  MomentsNotification,
  QuotedMessage,
  RedPacketParams,
  TransferParams,
  UnreadEntry,
} from '@/model';
import { accountAtom } from './accountState';
import { hasOnlyTransientChanges } from './transientChanges';
import { persistedAtom, readStoredJson } from './persistedAtom';
import { STORAGE_KEYS } from './storageKeys';
import { SyncStorage } from './syncStorage';

export const DEFAULT_CHAT_CONFIG: ChatConfig = {
  backgroundMessage: true,
  backgroundMessageLimit: 10,
  backgroundInterval: 300,
  waitTime: 3,
  replyMode: 'immediately',
  currentTheme: 'default',
  translateLanguage: 'en',
  routingKey: 'auto',
  autoTranslate: false,
};

export type ColorSchemePreference = 'system' | 'light' | 'dark';

interface FixedRedPacketTrigger {
  turns: number;
  triggedRedPacketActivityId?: string;
  redPacketMaxClaimLimitReached: boolean;
}

const isStoredTrue = (key: string) => SyncStorage.getItem(key) === 'true';

// The following atoms are stored in the key-value store. Signing out resets them, except the atoms
// whose key is in `KEYS_KEPT_AT_LOGOUT`.
export const configAtom = persistedAtom(STORAGE_KEYS.CONFIG, DEFAULT_CHAT_CONFIG);
export const colorSchemePreferenceAtom = persistedAtom<ColorSchemePreference>(
  STORAGE_KEYS.COLOR_SCHEME_PREFERENCE,
  'system',
);
export const chatGlassEffectEnabledAtom = persistedAtom(
  STORAGE_KEYS.CHAT_GLASS_EFFECT_ENABLED,
  true,
);
export const contactsAtom = persistedAtom<Contact[]>(
  STORAGE_KEYS.CONTACTS,
  [],
  hasOnlyTransientChanges,
);
export const giftCodeToNameAtom = persistedAtom<Record<string, string>>(
  STORAGE_KEYS.GIFT_CODE_TO_NAME,
  {},
);
export const momentsAtom = persistedAtom<MomentItem[]>(STORAGE_KEYS.MOMENTS, []);
export const personalFeedCoverAtom = persistedAtom<Record<string, string>>(
  STORAGE_KEYS.PERSONAL_FEED_COVER,
  {},
);
export const loginTypeAtom = persistedAtom<LoginType | null>(STORAGE_KEYS.LOGIN_TYPE, null);
export const momentsLastSeenAtom = persistedAtom<number | null>(
  STORAGE_KEYS.MOMENTS_LAST_SEEN,
  null,
);
export const momentsInteractionLastSeenAtom = persistedAtom<number | null>(
  STORAGE_KEYS.MOMENTS_INTERACTION_LAST_SEEN,
  null,
);
export const momentsNotificationsAtom = persistedAtom<MomentsNotification[]>(
  STORAGE_KEYS.MOMENTS_NOTIFICATIONS,
  [],
);
export const momentDraftAtom = persistedAtom<MomentDraft | null>(STORAGE_KEYS.MOMENT_DRAFT, null);
/** When the last sign-in code was requested. The user can request another one after 60 seconds. */
export const smsSentTimestampAtom = persistedAtom<number | null>(
  STORAGE_KEYS.SMS_SENT_TIMESTAMP,
  null,
);
export const inputModeAtom = persistedAtom<'text' | 'voice'>(STORAGE_KEYS.INPUT_MODE, 'text');
export const fixedRedPacketTriggerAtom = persistedAtom<FixedRedPacketTrigger>(
  STORAGE_KEYS.FIXED_RED_PACKET_GET,
  { turns: 0, redPacketMaxClaimLimitReached: false },
);
export const favoriteVoiceTextVisibilityAtom = persistedAtom<Record<string, boolean>>(
  STORAGE_KEYS.FAVORITE_VOICE_TEXT_VISIBILITY,
  {},
);
// Signing out does not reset the following three atoms to their defaults, but to the values that
// were stored when the app started.
export const copilotHasShownAtom = persistedAtom<Record<string, boolean>>(
  STORAGE_KEYS.COPILOT_HAS_SHOWN,
  readStoredJson(STORAGE_KEYS.COPILOT_HAS_SHOWN, {}),
);
export const attPromptShownAtom = persistedAtom(
  STORAGE_KEYS.ATT_PROMPT_SHOWN,
  isStoredTrue(STORAGE_KEYS.ATT_PROMPT_SHOWN),
);
export const isSignupAtom = persistedAtom(
  STORAGE_KEYS.IS_SIGNUP,
  isStoredTrue(STORAGE_KEYS.IS_SIGNUP),
);
/** Names of the red dots that the user has already seen. */
export const redDotAtom = persistedAtom<Record<string, boolean>>(STORAGE_KEYS.RED_DOT, {});

// The following atoms are kept in memory only.
export const tabBarBadgeAtom = accountAtom<number | string | undefined>(undefined);
export const unreadAtom = accountAtom<UnreadEntry[]>([]);
export const unreadDividerCountAtom = accountAtom<
  Record<string, { count: number; firstMessageId?: string }>
>({});
export const activeChatContactIdAtom = accountAtom<string | null>(null);
export const translationStateAtom = atom<Record<string, 'loading' | 'error'>>({});
export const messageTranslationsAtom = atom<Record<string, string>>({});
/**
 * The friends who are selected in the sheet for a moment's visibility. (Moments are posts in the
 * feed.)
 */
export const tempSelectedFriendsAtom = accountAtom<MomentFriend[]>([]);
export const shouldScrollMomentsToTopAtom = accountAtom(false);
/** The modal that edits a message. */
export const editModalAtom = accountAtom<{
  visible: boolean;
  /** The text before editing. */
  content: string;
  msgId: string;
  /** The quote in the message, which editing keeps. */
  quotedMessage?: QuotedMessage;
}>({ visible: false, content: '', msgId: '' });
/** Whether the sheet about an insufficient balance is open. */
export const chargePopupAtom = accountAtom(false);
export const roleBackgroundsAtom = accountAtom<string[] | null>(null);
export const pickedPhotosAtom = accountAtom<{ status: 'preview' | 'done'; uris: string[] } | null>(
  null,
);
export const favoritesAtom = accountAtom<FavoriteItem[]>([]);
export const showVoiceTextAtom = accountAtom<string[]>([]);
export const currentPlayingCustomVoiceAtom = accountAtom<string | null>(null);
/**
 * Quantities by product id. A map keeps the order in which the products were added. An object would
 * sort the ids.
 */
export const giftCartAtom = accountAtom<ReadonlyMap<string, number>>(new Map());
export const lastTapTimestampAtom = accountAtom<Record<string, number>>({});
export const bindPhoneModalVisibleAtom = accountAtom(false);

/** Whether the chats are open in another browser tab. This tab then shows only a notice. */
export const isOpenInAnotherTabAtom = atom(false);

/**
 * Creates an atom that holds a queue. Setting an item adds it to the queue, and setting null
 * empties the queue.
 */
function createQueueAtom<Item>() {
  const itemsAtom = accountAtom<Item[]>([]);
  return atom(
    (get) => (get(itemsAtom).length > 0 ? get(itemsAtom) : null),
    (_get, set, newItem: Item | null) =>
      set(itemsAtom, (items) => (newItem ? [...items, newItem] : [])),
  );
}

// Events that have happened on other screens, such as a transfer of money. The chat with the role
// reads them from these atoms, and stores them as messages.
export const transferParamsAtom = accountAtom<TransferParams | null>(null);
export const redPacketParamsAtom = accountAtom<RedPacketParams | null>(null);
export const callParamsAtom = createQueueAtom<CallParams>();
export const giftParamsAtom = createQueueAtom<GiftParams>();
export const selectedTopicAtom = accountAtom<Record<string, unknown> | null>(null);
