import { formatMonthDayDisplay } from '@/roles/birthday';
import type { EditorMode } from '@/roles/contacts';
import { FIELD_LABELS, isBlank, modeOf, PRO_ONLY_FIELDS, type RoleEditorSettings } from './fields';

/** What a basic persona takes over from the other fields, in the order of its lines. */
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

type MergeKey = (typeof MERGE_KEYS)[number];
export type MergeLabels = Readonly<Record<MergeKey, string>>;

/** The labels in Chinese, which are also the translation keys of all others. */
export const DEFAULT_LABELS: MergeLabels = FIELD_LABELS;

interface MergeOptions {
  language?: string;
  ageUnit?: string;
}

/** Everything that a professional role tells of itself, as one text. */
export function mergePersona(
  settings: RoleEditorSettings,
  labels = DEFAULT_LABELS,
  { language = 'zh', ageUnit = '岁' }: MergeOptions = {},
): string {
  const write = (key: MergeKey, text: string): string => {
    if (key === 'age') return `${text}${ageUnit}`;
    if (key === 'height') return `${text}cm`;
    return key === 'birthday' ? formatMonthDayDisplay(text, language) : text;
  };
  return MERGE_KEYS.filter((key) => !isBlank(settings[key]))
    .map((key) => `${labels[key]}：${write(key, settings[key]!.trim())}`)
    .join('\n');
}

const WITHOUT_PRO_FIELDS = Object.fromEntries(PRO_ONLY_FIELDS.map((field) => [field, '']));

export function migrateMode(
  settings: RoleEditorSettings,
  mode: EditorMode,
  labels?: MergeLabels,
  options?: MergeOptions,
): RoleEditorSettings {
  if (modeOf(settings) === mode) return { ...settings, creationMode: mode };
  return {
    ...settings,
    creationMode: mode,
    ...(mode === 'basic' && { aiPersona: mergePersona(settings, labels, options) }),
    ...WITHOUT_PRO_FIELDS,
  };
}

export interface SwitchState {
  settings: RoleEditorSettings;
  /** The record before the last switch. */
  snapshot?: RoleEditorSettings;
  /** Whether the user has edited anything since. */
  dirty: boolean;
}

/** Who switches and switches back without an edit gets the very same record again. */
export function switchMode(
  { settings, snapshot, dirty }: SwitchState,
  mode: EditorMode,
  labels?: MergeLabels,
  options?: MergeOptions,
): SwitchState {
  if (!dirty && snapshot && modeOf(snapshot) === mode) {
    return { settings: { ...snapshot }, dirty: false };
  }
  return {
    settings: migrateMode(settings, mode, labels, options),
    snapshot: { ...settings },
    dirty: false,
  };
}
