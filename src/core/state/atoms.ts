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
import { changesOnlyPassing } from './passingChanges';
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

// Kept in the key-value store. Most of it ends with the account: `KEYS_KEPT_AT_LOGOUT` names what does not.
export const configAtom = persistedAtom(STORAGE_KEYS.CONFIG, DEFAULT_CHAT_CONFIG);
export const colorSchemePreferenceAtom = persistedAtom<ColorSchemePreference>(
  STORAGE_KEYS.COLOR_SCHEME_PREFERENCE,
  'system',
);
export const chatGlassEffectEnabledAtom = persistedAtom(
  STORAGE_KEYS.CHAT_GLASS_EFFECT_ENABLED,
  true,
);
export const contactsAtom = persistedAtom<Contact[]>(STORAGE_KEYS.CONTACTS, [], changesOnlyPassing);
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
/** When the last sign-in code was asked for; the code screens count 60 s down from it. */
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
// A reset of these three gives back what was stored when the app started.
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
/** Red dots that were seen. */
export const redDotAtom = persistedAtom<Record<string, boolean>>(STORAGE_KEYS.RED_DOT, {});

// Kept in memory only.
export const tabBarBadgeAtom = accountAtom<number | string | undefined>(undefined);
export const unreadAtom = accountAtom<UnreadEntry[]>([]);
export const unreadDividerCountAtom = accountAtom<
  Record<string, { count: number; firstMessageId?: string }>
>({});
export const activeChatContactIdAtom = accountAtom<string | null>(null);
export const translationStateAtom = atom<Record<string, 'loading' | 'error'>>({});
export const messageTranslationsAtom = atom<Record<string, string>>({});
/** The friends being chosen while the sheet for a moment's visibility is open. */
export const tempSelectedFriendsAtom = accountAtom<MomentFriend[]>([]);
export const shouldScrollMomentsToTopAtom = accountAtom(false);
export const editModalAtom = accountAtom<{
  visible: boolean;
  /** The words to start from. */
  content: string;
  msgId: string;
  /** Stays with the words. */
  quotedMessage?: QuotedMessage;
}>({ visible: false, content: '', msgId: '' });
/** The insufficient-balance sheet is shown. */
export const chargePopupAtom = accountAtom(false);
export const roleBackgroundsAtom = accountAtom<string[] | null>(null);
export const pickedPhotosAtom = accountAtom<{ status: 'preview' | 'done'; uris: string[] } | null>(
  null,
);
export const favoritesAtom = accountAtom<FavoriteItem[]>([]);
export const showVoiceTextAtom = accountAtom<string[]>([]);
export const currentPlayingCustomVoiceAtom = accountAtom<string | null>(null);
/** How many of which product, in the order in which they came. An object would sort its numbers. */
export const giftCartAtom = accountAtom<ReadonlyMap<string, number>>(new Map());
export const lastTapTimestampAtom = accountAtom<Record<string, number>>({});
export const bindPhoneModalVisibleAtom = accountAtom(false);

/** Another tab of the browser has the chats. No screen is drawn under the notice that says so. */
export const isOpenElsewhereAtom = atom(false);

// What another screen hands to the open chat; the room that writes one gives it its shape.
export const transferParamsAtom = accountAtom<TransferParams | null>(null);
export const redPacketParamsAtom = accountAtom<RedPacketParams | null>(null);
/** What is written joins those that wait. Null takes all away. */
function waitingListAtom<Item>() {
  const waitingAtom = accountAtom<Item[]>([]);
  return atom(
    (get) => (get(waitingAtom).length > 0 ? get(waitingAtom) : null),
    (_, set, item: Item | null) => set(waitingAtom, (waiting) => (item ? [...waiting, item] : [])),
  );
}
export const callParamsAtom = waitingListAtom<CallParams>();
export const giftParamsAtom = waitingListAtom<GiftParams>();
export const selectedTopicAtom = accountAtom<Record<string, unknown> | null>(null);
