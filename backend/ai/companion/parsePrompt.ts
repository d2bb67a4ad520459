import type { AiTextJob, PromptMessage } from '../chatJob';
import { endsWithGameProposal } from './games';
import { endsWithExclamationMarks, hasRoleRecentlyConsoledUser, isUserUpset } from './mood';
import { choosePhrasebook, recognizeLanguage, wantsSimplified } from './phrases';
import { getPromptField } from './getPromptField';
import { parseRoleDescription } from './parseRoleDescription';
import type { ParsedPrompt } from './ParsedPrompt';
import { collectUserStatements, findNickname } from './collectUserStatements';
import { normalizeUserText } from './topics';

/**
 * Whether a message in the prompt is an instruction from the app, such as the current time or the
 * language of the reply.
 */
const isInstructionForModel = (content: string): boolean =>
  /^(\[(系统指令|当前时间)|補充已確認事件：|再次提醒，必須使用)/.test(content);

/**
 * Matches the note about a new bubble style, which the app writes in the language of its user
 * interface.
 */
const CHAT_BUBBLE_STYLE_CHANGE_PATTERN =
  /changed the chat bubble style|更[換换]了聊天[氣气]泡|バブルスタイルを変更|말풍선 스타일을 바꿨|mengganti gaya gelembung/;

/** Matches the note that asks the role to react to a recalled message. */
const MESSAGE_RECALLED_BY_USER_PATTERN = /^补充事件：用户刚刚撤回/m;

/**
 * Means "The user has recalled a message". In prompts, the app replaces recalled messages with
 * similar notes. If the role has already answered the recalled message, `parseConversation` adds
 * this note, so that the role reacts to the recall.
 */
const RECALLED_MESSAGE_PLACEHOLDER = '(对方撤回了一条消息)';

interface PromptConversation {
  /** All instructions and notes that the app has added to the prompt. */
  system: string;
  reminders: string[];
  /** The role's earlier replies, oldest first. */
  replies: string[];
  /** The user's messages before the role's last reply. */
  before: string[];
  /** The user's messages after the role's last reply. */
  after: string[];
}

function parseConversation(messages: PromptMessage[]): PromptConversation {
  const getContents = (from: PromptMessage[], wanted: PromptMessage['role']): string[] =>
    from.filter(({ role }) => role === wanted).map(({ content }) => content);

  const system = getContents(messages, 'system').join('\n\n');
  const chat = messages.filter(
    ({ role, content }) => role !== 'system' && !isInstructionForModel(content),
  );
  const start = chat.findLastIndex(({ role }) => role === 'assistant') + 1;
  const after = chat.slice(start).map(({ content }) => extractUserText(content));
  const isRecallMissing =
    MESSAGE_RECALLED_BY_USER_PATTERN.test(system) &&
    !after.some((text) => text.startsWith('(对方撤回'));
  return {
    system,
    reminders: messages.map(({ content }) => content).filter(isInstructionForModel),
    replies: getContents(chat, 'assistant'),
    before: getContents(chat.slice(0, start), 'user').map(extractUserText),
    after: isRecallMissing ? [...after, RECALLED_MESSAGE_PLACEHOLDER] : after,
  };
}

/**
 * Prompts for proactive messages contain the chat history as a list in one message. Splits that
 * list into separate messages, as in all other prompts.
 */
const unpackHistoryFromSingleMessage = (messages: PromptMessage[]): PromptMessage[] =>
  messages.flatMap((message) => {
    const [, history, rest = ''] =
      /^【最近的聊天記錄】\n([^]*?)\n?【本輪主動訊息規則([^]*)$/.exec(message.content) ?? [];
    if (history === undefined) return [message];
    const lines = history.split(/(?:^|\n)- /).slice(1);
    return [
      { role: 'system' as const, content: rest },
      ...lines.flatMap((line): PromptMessage[] => {
        const [, speaker = '', content = ''] = /^(.+?)：([^]*)$/.exec(line) ?? [];
        if (!speaker || /^（/.test(line)) return [];
        return [{ role: speaker === '使用者' ? 'user' : 'assistant', content }];
      }),
    ];
  });

/**
 * Parses the prompt of a chat with one role. The prompt may lack the role's newest messages and the
 * user's older messages, so the caller also passes them as `lastSpoken` and `userMessages`.
 */
export function parsePrompt(
  job: AiTextJob,
  lastSpoken = '',
  userMessages: string[] = [],
): ParsedPrompt {
  const { system, reminders, replies, before, after } = parseConversation(
    unpackHistoryFromSingleMessage(job.messages),
  );
  const instructions = [...reminders, system];
  const phrases = choosePhrasebook(instructions, after.join('\n'));
  const userLanguage = recognizeLanguage(after.join('\n'), phrases) ?? phrases;
  const { patterns } = userLanguage;
  const earlier = before.map((text) => normalizeUserText(text, userLanguage));
  const messages = after.map((text) => normalizeUserText(text, userLanguage));

  // Search only the part about the role. In prompts for calls, the part about the user contains a
  // persona with the same label.
  const description = system.split('## 對方資訊')[0] ?? '';
  const memories = getPromptField(description, ['记忆', '記憶']);
  const told = collectUserStatements({ earlier, memories, systemPrompt: system }, userLanguage);
  const toldBefore = collectUserStatements(
    { earlier: userMessages, memories: '', systemPrompt: '' },
    userLanguage,
  );
  const isNoName = (sentence: string) => !patterns.tellsName.test(sentence);

  const ownTexts = [
    ...[...earlier, ...messages].toReversed(),
    ...told,
    ...userMessages.toReversed(),
  ];

  const isSimplified = wantsSimplified(instructions);
  // Convert to Traditional Chinese, because this text is compared with the lines of the phrasebook.
  const spoken = isSimplified ? replies.map(phrases.normalize) : replies;
  const lastReply = spoken.at(-1) ?? '';
  const said = [...spoken, ...(lastSpoken ? [lastSpoken] : [])].join('\n');
  const clock = reminders.join('\n');
  return {
    system,
    phrases,
    isSimplified,
    patterns,
    messages,
    text: messages.join('\n'),
    spokenBefore: said,
    ...parseRoleDescription(description, phrases, findRoleName(system)),
    userName: findNickname(ownTexts, userLanguage) || findUserName(system),
    date: /当前时间：(\S+)/.exec(clock)?.[1] ?? '',
    time: /当前时间：\S+ (\d\d:\d\d)/.exec(clock)?.[1] ?? '',
    previousMessage: [...earlier, ...messages].at(-2) ?? '',
    statements: told.filter(isNoName),
    olderStatements: toldBefore.filter(isNoName),
    lastQuestion:
      /[?？]\s*$/.test(lastReply) || endsWithGameProposal(lastReply, phrases) ? lastReply : '',
    isPainful:
      !endsWithExclamationMarks(messages.at(-1) ?? '') &&
      (isUserUpset([...earlier, ...messages], patterns) ||
        hasRoleRecentlyConsoledUser(said, phrases)),
    isCall: system.includes('即時語音通話'),
    canEcho: userLanguage === phrases,
    hasNewChatBubbleStyle: instructions.some((text) => CHAT_BUBBLE_STYLE_CHANGE_PATTERN.test(text)),
  };
}

/**
 * Returns only what the user has written or said. Removes quotes and the explanations that the app
 * adds to messages for the AI.
 */
const extractUserText = (content: string): string =>
  content
    .replace(/^# 本次決定的資料\n[^]*?\n對方傳來的訊息：([^]*?)\n相關對話：[^]*$/, '$1')
    .replace(/^\[引用.{1,100}?的訊息：「.*?」\]/, '')
    .replace(/^\(对方发送了一段语音，语音内容是: (.*)\)$/, '$1')
    .trim();

const findRoleName = (system: string): string =>
  (/扮演 (.+?)(?: 生成|，主動)/.exec(system) ??
    /角色姓名："(.+?)"/.exec(system) ??
    /你是 ([^\s（(，]+)/.exec(system))?.[1] ?? '';

const findUserName = (system: string): string =>
  (/User 姓名："(.+?)"/.exec(system) ??
    /(?:## 对方信息|對方資訊：)\n(?![^\n]{2,6}：)([^\n（(\u00a0]+)/.exec(system))?.[1]?.trim() ??
  '';
