import { formatMonthDayDisplay } from '@/roles/birthday';
import type { RoleEditorMode } from '@/roles/contacts';
import {
  getRoleEditorMode,
  isBlankText,
  PRO_ONLY_FIELDS,
  ROLE_FIELD_LABELS,
  type RoleEditorSettings,
} from './fields';

/** The fields that `mergePersona` merges into one text, in the order of the lines of that text. */
export const MERGE_KEYS = [
  'age',
  'birthday',
  'height',
  'appearance',
  'identity',
  'aiPersona',
  'intro',
  'firstMeeting',
] as const;

type RoleFieldInPersonaText = (typeof MERGE_KEYS)[number];
export type PersonaFieldLabels = Readonly<Record<RoleFieldInPersonaText, string>>;

/** The Chinese labels of the fields. These texts are also the translation keys. */
export const DEFAULT_LABELS: PersonaFieldLabels = ROLE_FIELD_LABELS;

export interface PersonaFormatOptions {
  language?: string;
  ageUnit?: string;
}

/**
 * Merges the separate fields of `professional` mode into one text, with a labelled line for each
 * field.
 */
export function mergePersona(
  settings: RoleEditorSettings,
  labels = DEFAULT_LABELS,
  { language = 'zh', ageUnit = '岁' }: PersonaFormatOptions = {},
): string {
  const formatField = (key: RoleFieldInPersonaText, text: string): string => {
    if (key === 'age') return `${text}${ageUnit}`;
    if (key === 'height') return `${text}cm`;
    return key === 'birthday' ? formatMonthDayDisplay(text, language) : text;
  };
  return MERGE_KEYS.filter((key) => !isBlankText(settings[key]))
    .map((key) => `${labels[key]}：${formatField(key, settings[key]!.trim())}`)
    .join('\n');
}

const EMPTY_PRO_ONLY_FIELDS = Object.fromEntries(PRO_ONLY_FIELDS.map((field) => [field, '']));

/**
 * Converts a role to another mode. The basic mode has fewer fields, so the persona receives the
 * texts of the other fields, except `creatorWords`. Only `switchMode` can restore the fields.
 */
export function migrateMode(
  settings: RoleEditorSettings,
  mode: RoleEditorMode,
  labels?: PersonaFieldLabels,
  options?: PersonaFormatOptions,
): RoleEditorSettings {
  if (getRoleEditorMode(settings) === mode) return { ...settings, creationMode: mode };
  const migrated = { ...settings, creationMode: mode, ...EMPTY_PRO_ONLY_FIELDS };
  if (mode === 'basic') migrated.aiPersona = mergePersona(settings, labels, options);
  return migrated;
}

export interface SettingsBeforeAndAfterModeSwitch {
  settings: RoleEditorSettings;
  /**
   * The role as it was before the last switch of the mode. Restored if the user switches back
   * without making changes.
   */
  snapshot?: RoleEditorSettings;
  /** Whether the user has made changes since the mode was last switched. */
  dirty: boolean;
}

/**
 * Switches the mode of a role. If the user switches back without having changed the role in the
 * meantime, restores the role as it was before the first switch.
 */
export function switchMode(
  { settings, snapshot, dirty }: SettingsBeforeAndAfterModeSwitch,
  mode: RoleEditorMode,
  labels?: PersonaFieldLabels,
  options?: PersonaFormatOptions,
): SettingsBeforeAndAfterModeSwitch {
  if (!dirty && snapshot && getRoleEditorMode(snapshot) === mode) {
    return { settings: { ...snapshot }, dirty: false };
  }
  return {
    settings: migrateMode(settings, mode, labels, options),
    snapshot: { ...settings },
    dirty: false,
  };
}
