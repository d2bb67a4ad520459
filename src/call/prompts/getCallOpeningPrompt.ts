import { getReplyLanguageName, lines } from '@/ai';
import type { Contact, UserProfile } from '@/model';

interface OpeningPromptInput {
  contact?: Partial<Contact>;
  profile?: Partial<UserProfile>;
}

/** Builds the system prompt for the greeting of a role that has just answered a call. */
export function getCallOpeningPrompt({ contact, profile }: OpeningPromptInput): string {
  const { name, languageCode } = contact ?? {};
  return lines(
    `你${name ? `是 ${name}，` : ''}剛剛接起和${profile?.name || '對方'}的語音通話。`,
    '請根據下面最近的聊天內容，說出一句自然的開場白。這句話會直接交給語音合成唸出來。',
    '要求：',
    '- 只輸出要說出口的話；不要任何格式、旁白、括號、引號或前綴。',
    '- 像真人講電話一樣口語，一到兩句短句。',
    '- 最近有還沒聊完的話題就接著聊，否則自然地打個招呼。',
    '- 不要重複對方的上一則訊息。',
    '- 非文字訊息只用來理解前後文，不要照著描述唸出來。',
    '- 保持你的角色設定和說話風格。',
    languageCode && `- 必須使用${getReplyLanguageName(languageCode)}回覆。`,
  );
}
