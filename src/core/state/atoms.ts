import type { ChatConfig, Contact, LoginType } from '@/model';
import { canDelayStoringContactChanges } from './transientChanges';
import { createPersistedAtom, readStoredJson } from './createPersistedAtom';
import { STORAGE_KEYS } from './storageKeys';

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

interface ProgressToNextRedPacket {
  /**
   * How many chats the user has opened since the campaign began. After a certain number, the user
   * gets a red packet (a gift of money).
   */
  turns: number;
  /** The id of the campaign in which the user already got a red packet (a gift of money). */
  triggedRedPacketActivityId?: string;
  /** Whether the user has already received as many red packets as the server allows. */
  redPacketMaxClaimLimitReached: boolean;
}

/*
 * The atoms that are stored in the key-value store. Signing out resets them, except the atoms whose
 * key is in `KEYS_KEPT_AT_LOGOUT`. `inMemoryAtoms.ts` contains atoms that are not stored.
 */

export const configAtom = createPersistedAtom(STORAGE_KEYS.CONFIG, DEFAULT_CHAT_CONFIG);
export const colorSchemePreferenceAtom = createPersistedAtom<ColorSchemePreference>(
  STORAGE_KEYS.COLOR_SCHEME_PREFERENCE,
  'system',
);
export const chatGlassEffectEnabledAtom = createPersistedAtom(
  STORAGE_KEYS.CHAT_GLASS_EFFECT_ENABLED,
  true,
);
/** The roles and groups in the user's list of chats. */
export const contactsAtom = createPersistedAtom<Contact[]>(STORAGE_KEYS.CONTACTS, [], {
  canDelayWrite: canDelayStoringContactChanges,
});
/** The names of gifts by their product code, for gifts that are no longer in the shop. */
export const giftCodeToNameAtom = createPersistedAtom<Record<string, string>>(
  STORAGE_KEYS.GIFT_CODE_TO_NAME,
  {},
);
/** The method of the last sign-in. */
export const loginTypeAtom = createPersistedAtom<LoginType | null>(STORAGE_KEYS.LOGIN_TYPE, null);
/** When the last sign-in code was requested. The user can request another one after 60 seconds. */
export const smsSentTimestampAtom = createPersistedAtom<number | null>(
  STORAGE_KEYS.SMS_SENT_TIMESTAMP,
  null,
);
/** Whether the chat composer shows a text field or a button for recording voice messages. */
export const inputModeAtom = createPersistedAtom<'text' | 'voice'>(STORAGE_KEYS.INPUT_MODE, 'text');
/**
 * The user's progress towards a red packet (a gift of money). During a campaign, `turns` counts the
 * chats that the user opens, and a role sends the red packet when the number is high enough.
 */
export const fixedRedPacketTriggerAtom = createPersistedAtom<ProgressToNextRedPacket>(
  STORAGE_KEYS.FIXED_RED_PACKET_GET,
  { turns: 0, redPacketMaxClaimLimitReached: false },
);
/** Whether the transcripts of favourite voice messages are shown, by message id. */
export const favoriteVoiceTextVisibilityAtom = createPersistedAtom<Record<string, boolean>>(
  STORAGE_KEYS.FAVORITE_VOICE_TEXT_VISIBILITY,
  {},
);
/** The names of the red dots (marks on new features) that the user has already seen. */
export const redDotAtom = createPersistedAtom<Record<string, boolean>>(STORAGE_KEYS.RED_DOT, {});

/**
 * Whether the user was asked for permission to track, which iOS calls App Tracking Transparency
 * (ATT).
 */
export const attPromptShownAtom = createPersistedAtom(STORAGE_KEYS.ATT_PROMPT_SHOWN, false);

/**
 * Creates a persisted atom that a sign-out resets to its value at startup, not to `defaultValue`.
 * `defaultValue` is used only if no valid value was stored at startup.
 */
const createAtomWithInitialStoredValue = <T>(key: string, defaultValue: T) =>
  createPersistedAtom(key, readStoredJson(key, defaultValue));

/** The guides for new users ("copilots") that the user has already seen, by name. */
export const copilotHasShownAtom = createAtomWithInitialStoredValue<Record<string, boolean>>(
  STORAGE_KEYS.COPILOT_HAS_SHOWN,
  {},
);
/**
 * Whether the last sign-in created a new account. If so, the app shows the guides for new users.
 */
export const isSignupAtom = createAtomWithInitialStoredValue(STORAGE_KEYS.IS_SIGNUP, false);
