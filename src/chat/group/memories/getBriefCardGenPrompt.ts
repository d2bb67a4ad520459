import { lines } from '@/ai/prompt/lines';
import type { Contact } from '@/model';

/**
 * Returns the prompt that asks the AI for a role's brief card. Requests for groups contain this
 * short description instead of the whole persona.
 */
export const getBriefCardGenPrompt = ({
  name,
  aiPersona,
  speakingStyle,
  commonExpressions,
}: Contact): string =>
  [
    '請把下面這個角色濃縮成一張「群聊出場小卡」，長度限制在 80 到 120 字。',
    '內容必須涵蓋：核心性格特質、說話風格的關鍵詞、最有代表性的口頭禪或語氣。',
    '請寫成一段自然的描述文字，不要條列，不要輸出 JSON，也不要加標題或任何說明。',
    '',
    lines(
      `角色：${name}`,
      aiPersona && `角色設定：${aiPersona}`,
      speakingStyle && `說話風格：${speakingStyle}`,
      commonExpressions && `口頭禪：${commonExpressions}`,
    ),
  ].join('\n');
