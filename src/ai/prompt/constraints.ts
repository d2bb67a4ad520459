import { lines } from './lines';
import { getReplyLanguageName } from './replyLanguage';

const FORBID_DESCRIBING_GESTURES_RULE =
  '- 回复风格：绝对禁止使用任何括号或符号（包括（）、【】、* 等）来描写动作、表情、心理活动或环境。';
const ALLOW_DESCRIBING_GESTURES_RULE =
  '- 回复风格：允许使用全角圆括号（）描写你的动作、微表情、肢体语言或内心活动，以增强沉浸感。';

export const getLanguageConstraintLines = (languageCode: string): string =>
  lines(
    `- 回复语言：必须全程使用${getReplyLanguageName(languageCode)}回复，括号中对动作、表情、心理或环境的描写和普通对话都不例外。`,
    languageCode === 'zh-TW' &&
      '- 禁止使用简体中文，也禁止简繁混用；每一个汉字都必须写成繁体，例如写「這個」「說話」「時間」，不要写「这个」「说话」「时间」。',
  );

/** Returns the rules on style and language, which all prompts share. */
export const buildConstraints = (
  disableActionDescription: boolean | undefined,
  languageCode: string | undefined,
) => ({
  actionConstraint: disableActionDescription
    ? FORBID_DESCRIBING_GESTURES_RULE
    : ALLOW_DESCRIBING_GESTURES_RULE,
  languageConstraint: languageCode ? getLanguageConstraintLines(languageCode) : '',
});
