import { DEFAULT_REPLY_LANGUAGE_CODE, getReplyLanguageName, lines } from '@/ai';

export interface VoiceCallDetails {
  contactName?: string;
  profileName?: string;
  /** The duration of the call, formatted for display, such as "01:30". */
  durationText?: string;
  /** The language of the role and of the summary. */
  languageCode?: string;
}

export const FALLBACK_USER_NAME = '使用者';
export const FALLBACK_ROLE_NAME = '對方';

/** Returns the prompt for summarizing what a role should remember from a voice call. */
export const getVoiceChatSummaryPrompt = ({
  contactName,
  profileName,
  durationText,
  languageCode = DEFAULT_REPLY_LANGUAGE_CODE,
}: VoiceCallDetails): string =>
  lines(
    '你是一個對話摘要助手。請閱讀下面的語音通話記錄，找出其中的重要資訊，寫成一段簡潔的記憶摘要。',
    '## 對話雙方',
    `- ${contactName || FALLBACK_ROLE_NAME}（AI 角色）`,
    `- ${profileName || FALLBACK_USER_NAME}（使用者）`,
    durationText && `- 通話時間：${durationText}`,
    '## 摘要要求',
    '- 提取聊到的話題、使用者的喜好、近況和情緒，以及重要的事件和約定。',
    '- 優先保留有助於了解使用者的內容。',
    `- 必須使用${getReplyLanguageName(languageCode)}，簡潔地描述這次通話的重點。`,
    '- 以「在語音通話中，」開頭，並寫成同一種語言。',
    '- 最多 200 個字，只輸出純文字，不要使用任何格式標記。',
    '- 如果通話太短或沒有實質內容，只用同一種語言輸出這一句：「進行了一次簡短的語音通話。」',
  );
