import type { Contact, Frequency, Gender } from '@/model';

type ServerGender = 'MALE' | 'FEMALE' | 'NEUTRAL';

/** A role as the server keeps it. It may answer null for whatever a role lacks. */
export interface BotRecord {
  id?: string;
  /** The role's id on the device that made it. */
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
  /** Older records have just one. */
  backgroundImage?: string | null;
  minReplies?: number | null;
  maxReplies?: number | null;
  enableSummary?: boolean | null;
  summaryInterval?: number | null;
  stickersFrequency?: Frequency | null;
  pokeFrequency?: Frequency | null;
  momentFrequency?: Frequency | null;
  /** These two are of older records, from before there were frequencies. */
  allowStickers?: boolean | null;
  allowPoke?: boolean | null;
  allowActionDesc?: boolean | null;
  allowTransfer?: boolean | null;
  blocked?: boolean | null;
  /** The empty text takes the role's voice away. */
  voiceId?: string | null;
  voiceFrequency?: Frequency | null;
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
  /** When the user pinned its chat; null while it is not. Some servers leave this out. */
  pinnedAt?: number | null;
  reviewStatus?: string | null;
  /** The review status in older records. */
  status?: string | null;
  viewerStatus?: string | null;
  canChat?: boolean | null;
  canEdit?: boolean | null;
  canEditReason?: string | null;
  settingVersion?: Contact['settingVersion'] | null;
  roleType?: string | null;
  /** Whose role it is; older records name the creator in the second field. */
  creatorUid?: string | null;
  creator?: string | null;
  /** A list, or one text with separators. */
  tags?: string[] | string | null;
  /** How often people have talked with it. */
  chatRoundCount?: number | null;
  /** False while its creator hides it. */
  isPublic?: boolean | null;
  /** Some records use the app's own names for these. */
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
  frontendToBackendEntries.map(([ours, theirs]) => [theirs, ours]),
) as Record<string, Gender | undefined>;
