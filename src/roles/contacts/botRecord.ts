import type { Contact, FeatureUseFrequency, Gender } from '@/model';

type ServerGender = 'MALE' | 'FEMALE' | 'NEUTRAL';

/**
 * The server's record of a role, which the server calls a bot. Fields without a value are null or
 * missing.
 */
export interface BotRecord {
  id?: string;
  /** The id that the device gave the role when it was created. */
  clientBotId?: string | null;
  templateId?: string | null;
  nickname?: string;
  gender?: ServerGender | null;
  avatar?: string | number | null;
  persona?: string | null;
  speakingStyle?: string | null;
  commonExpressions?: string | null;
  userPersona?: string | null;
  contextCount?: number | null;
  backgroundImages?: string[] | null;
  /** The only background in older records, which lack `backgroundImages`. */
  backgroundImage?: string | null;
  minReplies?: number | null;
  maxReplies?: number | null;
  enableSummary?: boolean | null;
  summaryInterval?: number | null;
  stickersFrequency?: FeatureUseFrequency | null;
  pokeFrequency?: FeatureUseFrequency | null;
  momentFrequency?: FeatureUseFrequency | null;
  /** Older records contain this flag instead of `stickersFrequency`. */
  allowStickers?: boolean | null;
  /** Older records contain this flag instead of `pokeFrequency`. */
  allowPoke?: boolean | null;
  allowActionDesc?: boolean | null;
  allowTransfer?: boolean | null;
  blocked?: boolean | null;
  /** An empty string removes the role's voice. */
  voiceId?: string | null;
  voiceFrequency?: FeatureUseFrequency | null;
  voiceName?: string | null;
  greeting?: string | null;
  languageCode?: string | null;
  creationMode?: 'BASIC' | 'PROFESSIONAL' | null;
  age?: string | number | null;
  height?: string | null;
  birthday?: string | null;
  appearance?: string | null;
  identity?: string | null;
  description?: string | null;
  initialMeeting?: string | null;
  creatorName?: string | null;
  creatorMessage?: string | null;
  deleted?: boolean | null;
  /** When the user pinned the chat, or null if it is not pinned. Older servers omit the field. */
  pinnedAt?: number | null;
  reviewStatus?: string | null;
  /** The review status in older records, which do not have `reviewStatus`. */
  status?: string | null;
  viewerStatus?: string | null;
  canChat?: boolean | null;
  canEdit?: boolean | null;
  canEditReason?: string | null;
  settingVersion?: Contact['settingVersion'] | null;
  roleType?: string | null;
  /** The user id of the role's creator. Older records contain this id in `creator`. */
  creatorUid?: string | null;
  creator?: string | null;
  /** The role's tags, as a list or as a delimited string. */
  tags?: string[] | string | null;
  /**
   * The total number of chat rounds (messages with their replies) with the role, across all users.
   */
  chatRoundCount?: number | null;
  /** False if the creator has hidden the role. */
  isPublic?: boolean | null;
  /**
   * Alternative names that some records use for three of the fields above: `intro` for
   * `description`, `firstMeeting` for `initialMeeting`, and `creatorWords` for `creatorMessage`.
   */
  intro?: string | null;
  firstMeeting?: string | null;
  creatorWords?: string | null;
}

export const frontendToBackendEntries: [Gender, ServerGender][] = [
  ['male', 'MALE'],
  ['female', 'FEMALE'],
  ['other', 'NEUTRAL'],
];

export const frontendToBackendGenderMap = Object.fromEntries(frontendToBackendEntries) as Record<
  string,
  ServerGender | undefined
>;

export const backendToFrontendGenderMap = Object.fromEntries(
  frontendToBackendEntries.map(([gender, serverGender]) => [serverGender, gender]),
) as Record<string, Gender | undefined>;
