import {
  buildConstraints,
  buildTransferPricingContext,
  describeMemories,
  formatPromptTime,
  getDeviceCurrency,
  getReplyLanguageName,
  lines,
  MESSAGE_TYPES,
} from '@/ai';
import type { Contact, UserProfile } from '@/model';
import { getAllowedProactiveMessageTypes, type ProactiveMessageType } from './backgroundTypes';

interface ProactiveMessagePromptInput {
  contact: Contact;
  profile: UserProfile;
  currencyCode?: string;
}

const formatLabelledLine = (label: string, value: string | undefined) =>
  value && `${label}：${value}`;

const formatNameWithGender = (name: string, gender: string | undefined): string =>
  gender ? `${name}（${gender}）` : name;

function describeRules(contact: Contact, messageTypes: readonly ProactiveMessageType[]): string {
  const { actionConstraint, languageConstraint } = buildConstraints(
    contact.disableActionDescription,
    contact.languageCode,
  );
  return lines(
    '## 核心要求（必須嚴格遵守）',
    '- 輸出必須是一個能被標準 JSON 解析器解析的 JSON 陣列；不要使用程式碼區塊，陣列前後不要有任何文字。',
    actionConstraint,
    languageConstraint,
    '- 陣列包含 1 到 2 個物件，其中至少一個的 type 是 "text"。',
    `- 可用的 type：${messageTypes.join(', ')}。`,
    '- 訊息必須以你的角色和真實的聊天記錄為基礎，但不得照抄你最近幾則訊息的開場、句型、核心話題或問題。',
    '- 如果對方還沒有回覆你上一則主動訊息，不要換個說法再催一次。',
    '- 範例：[{"type":"text","content":"剛剛路過你上次說的那家麵包店，今天居然沒有排隊"}]',
  );
}

const describeRole = (contact: Contact): string =>
  lines(
    '## 角色設定',
    `你是 ${formatNameWithGender(contact.name, contact.gender)}`,
    formatLabelledLine('角色設定', contact.aiPersona),
    contact.speakingStyle &&
      contact.languageCode &&
      `說話風格：你平常使用${getReplyLanguageName(contact.languageCode)}說話。${contact.speakingStyle}`,
    formatLabelledLine('常用口頭禪', contact.commonExpressions),
  );

function describeUser({ name, gender, birthday, status }: UserProfile, myPersona?: string): string {
  if (!name && !gender && !myPersona) return '';
  return lines(
    '對方資訊：',
    formatNameWithGender(name, gender),
    formatLabelledLine('對方生日', birthday),
    formatLabelledLine('對方狀態', status),
    formatLabelledLine('對方角色設定', myPersona),
  );
}

/**
 * Builds the prompt for a message that the role sends on its own, not as a reply to the user. The
 * prompt contains the role's persona and rules, and facts about the user and the chat.
 */
export function getBackgroundPrompt({
  contact,
  profile,
  currencyCode = getDeviceCurrency(),
}: ProactiveMessagePromptInput): { systemPrompt: string; supplementalContext: string } {
  const messageTypes = getAllowedProactiveMessageTypes(contact);
  return {
    systemPrompt: lines(
      `# 任務：扮演 ${contact.name}，主動傳一則訊息引起對方的注意`,
      describeRules(contact, messageTypes),
      '## 可用類型',
      messageTypes.map((type) => MESSAGE_TYPES[type]).join('\n\n'),
      describeRole(contact),
    ),
    supplementalContext: lines(
      `目前狀態：${contact.status || '上線'}${contact.isBusy ? '（忙碌）' : ''}`,
      messageTypes.includes('transfer') && buildTransferPricingContext(currencyCode),
      formatLabelledLine('記憶', describeMemories(contact)),
      describeUser(profile, contact.myPersona),
      formatLabelledLine('對話摘要', contact.autoSummary?.summary),
      `目前時間：${formatPromptTime()}`,
    ),
  };
}
