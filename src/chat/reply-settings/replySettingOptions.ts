import { i18n, LANGUAGE_MAP } from '@/core/i18n';
import type { Contact, FeatureUseFrequency } from '@/model';

/** The reply settings for which the user selects an option from a list. */
export type SelectableReplySettings = Required<
  Pick<
    Contact,
    | 'stickersFrequency'
    | 'pokeFrequency'
    | 'momentFrequency'
    | 'disableActionDescription'
    | 'allowTransfer'
    | 'languageCode'
  >
>;

export type ReplySettingKey = keyof SelectableReplySettings;
export type ReplySettingValue = SelectableReplySettings[ReplySettingKey];

/** The labels of the frequencies, as translation keys. */
export const FREQUENCY_MAP: Record<FeatureUseFrequency, string> = {
  always: '经常',
  sometimes: '偶尔',
  never: '从不',
};

export interface ReplySettingOption<Value = ReplySettingValue> {
  value: Value;
  label: string;
  /** Replaces `label` in the list of settings, where the title already names the setting. */
  shortLabel?: string;
}

interface SelectableReplySetting<Value> {
  title: string;
  description?: string;
  options: ReplySettingOption<Value>[];
}

const createFrequencyOptions = (
  labels: Record<FeatureUseFrequency, string>,
): ReplySettingOption<FeatureUseFrequency>[] =>
  (['always', 'sometimes', 'never'] as const).map((value) => ({
    value,
    label: labels[value],
    shortLabel: FREQUENCY_MAP[value],
  }));

/** All texts are translation keys, except for the names of languages. */
const REPLY_SETTING_OPTIONS: {
  [Key in ReplySettingKey]: SelectableReplySetting<SelectableReplySettings[Key]>;
} = {
  stickersFrequency: {
    title: '表情包频次',
    description: '角色发送表情包的频次',
    options: createFrequencyOptions({
      always: '经常发送表情包',
      sometimes: '偶尔发送表情包',
      never: '不发送表情包',
    }),
  },
  pokeFrequency: {
    title: '拍一拍频次',
    description: '角色拍一拍你的频次',
    options: createFrequencyOptions({
      always: '经常拍一拍',
      sometimes: '偶尔拍一拍',
      never: '不允许拍一拍',
    }),
  },
  momentFrequency: {
    title: '动态频次',
    description: '角色发送动态的频次',
    options: createFrequencyOptions({
      always: '经常发送动态',
      sometimes: '偶尔发送动态',
      never: '不允许发动态',
    }),
  },
  disableActionDescription: {
    title: '允许动作描述',
    description: '角色回复中会包含（）内的动作或神态描写',
    options: [
      { value: false, label: '允许' },
      { value: true, label: '不允许' },
    ],
  },
  allowTransfer: {
    title: '允许转账',
    description: '是否允许角色向你转账',
    options: [
      { value: true, label: '允许' },
      { value: false, label: '不允许' },
    ],
  },
  languageCode: {
    title: '角色语言',
    options: Object.entries(LANGUAGE_MAP).map(([value, label]) => ({ value, label })),
  },
};

/** Returns a setting and its options, with texts in the user's language. */
export function getReplySettingOptions(
  key: ReplySettingKey,
): SelectableReplySetting<ReplySettingValue> {
  const { title, description, options } = REPLY_SETTING_OPTIONS[key];
  return {
    title: i18n.t(title),
    description: description && i18n.t(description),
    options: options.map(({ value, label, shortLabel }) => ({
      value,
      // Do not translate the names of languages. Each name is in its own language, such as
      // "Español".
      label: key === 'languageCode' ? label : i18n.t(label),
      shortLabel: shortLabel && i18n.t(shortLabel),
    })),
  };
}
