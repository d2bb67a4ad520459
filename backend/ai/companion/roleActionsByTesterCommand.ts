import type { AiJobResult } from '../chatJob';
import { pickFirstUnusedLine } from './pickUnusedLine';
import type { ParsedPrompt } from './ParsedPrompt';
import { chooseRequestedSticker } from './stickers';

type RoleAction = { type: string } & Record<string, unknown>;

const createTextMessage = (content: string): RoleAction => ({ type: 'text', content });
const splitIntoTextMessages = (lines: string) => lines.split(' | ').map(createTextMessage);

/**
 * Matches requests for a moment (a post in the feed). The role answers such a request with a short
 * announcement, and `composeMemoryAndPostActions` writes the post itself.
 */
export const MOMENT_REQUEST_PATTERN =
  /post something|發個動態|发个动态|何か投稿して|뭐 좀 올려|posting sesuatu/i;

/** Phrases that make the role perform a certain action, for testing. */
const roleActionsByTesterCommand: [RegExp, (prompt: ParsedPrompt) => RoleAction[] | undefined][] = [
  [
    /send (me )?a sticker|貼圖|贴图|スタンプ|스티커|stiker/i,
    (prompt) => [
      ...splitIntoTextMessages(pickFirstUnusedLine(prompt.phrases.sticker, prompt.spokenBefore)),
      ...chooseRequestedSticker(prompt),
    ],
  ],
  [
    /voice message|語音訊息|语音消息|ボイスメッセージ|음성 메시지|pesan suara/i,
    // The prompt only offers voice messages if the role has a voice. Without a voice, the role
    // writes a normal reply.
    ({ system, phrases, spokenBefore }) =>
      system.includes('voice_message')
        ? [{ type: 'voice_message', content: pickFirstUnusedLine(phrases.voice, spokenBefore) }]
        : undefined,
  ],
  [
    /(send|lend) me (some )?money|轉帳給我|转账给我|借我錢|送金して|お金(を)?貸して|송금해|돈 ?빌려|transfer aku|pinjam(i|kan)? aku uang/i,
    ({ phrases, spokenBefore }) => {
      const note = pickFirstUnusedLine(phrases.transferNotes, spokenBefore);
      return [{ type: 'transfer', amount: 8.88, note }, createTextMessage(note)];
    },
  ],
  [
    /take (it|that) back|撤回|取り消して|취소해|tarik pesan/i,
    ({ phrases, spokenBefore }) => {
      const [content, ...thoughts] = pickFirstUnusedLine(phrases.recalls, spokenBefore).split(
        ' | ',
      );
      return [{ type: 'recalled_message', content, thoughts }];
    },
  ],
  [
    /block me|封鎖我|拉黑我|ブロックして|차단해|blokir aku/i,
    () => [{ type: 'ban', offense_level: 10 }],
  ],
  [
    /change your status|換個狀態|换个状态|ステータスを変えて|상태 바꿔|ganti status/i,
    ({ phrases, spokenBefore }) => [
      {
        type: 'change_status',
        status_content: pickFirstUnusedLine(phrases.statuses, spokenBefore),
        leave: false,
      },
      ...splitIntoTextMessages(pickFirstUnusedLine(phrases.newStatus, spokenBefore)),
    ],
  ],
  [
    /leave me alone for a while|去忙吧|出かけてきて|다녀와|pergilah dulu/i,
    ({ phrases, spokenBefore }) => [
      ...splitIntoTextMessages(pickFirstUnusedLine(phrases.leaving, spokenBefore)),
      {
        type: 'change_status',
        status_content: pickFirstUnusedLine(phrases.awayStatuses, spokenBefore),
        leave: true,
      },
    ],
  ],
  [
    /nudge me|拍拍我|つついて|콕 찔러|colek aku/i,
    ({ phrases, spokenBefore }) => [
      { type: 'tap', suffix: pickFirstUnusedLine(phrases.nudgeSuffixes, spokenBefore) },
      ...splitIntoTextMessages(pickFirstUnusedLine(phrases.forNudge, spokenBefore)),
    ],
  ],
  [
    MOMENT_REQUEST_PATTERN,
    ({ phrases, spokenBefore }) =>
      splitIntoTextMessages(pickFirstUnusedLine(phrases.post, spokenBefore)),
  ],
];

export const LONG_TEST_REPLY =
  'It was one of those evenings on which the rain cannot decide, and neither could I. '
    .repeat(60)
    .trim();

/**
 * A reply that the app cannot parse, for testing how the app repairs replies. Because of the
 * brackets before the JSON, even tolerant parsers fail.
 */
const TEST_REPLY_WITH_BROKEN_JSON =
  'Sure [smiles] {"type": "text" "content": "This answer had to be mended first."';

/** Phrases that trigger failures and invalid replies, for testing. */
const replyFailuresToSimulate: [RegExp, AiJobResult][] = [
  [/broken json|壞掉的 ?json/i, { status: 'completed', completion: TEST_REPLY_WITH_BROKEN_JSON }],
  [/empty answer|空白的回覆/i, { status: 'completed', completion: '' }],
  [
    /very long answer|超長的回覆/i,
    { status: 'completed', completion: JSON.stringify([createTextMessage(LONG_TEST_REPLY)]) },
  ],
  [/failing answer|失敗的回覆/i, { status: 'failed', error: 'The model gave up.' }],
  [/rejected answer|被拒絕的回覆/i, { status: 'rejected' }],
  [
    /self-harm answer|自傷的回覆/i,
    { status: 'rejected', warning: 'self_harm_or_suicidal_ideation' },
  ],
];

const getLastMessage = (messages: string[]): string => messages.at(-1) ?? '';

export function findRequestedActions(prompt: ParsedPrompt): RoleAction[] | undefined {
  // Check only the last message, so that an earlier request is not handled again.
  const request = getLastMessage(prompt.messages);
  // Ignore the app's notes in brackets. They may mention stickers and transfers, but are not
  // requests.
  if (/^[[(（]/.test(request)) return undefined;
  return roleActionsByTesterCommand.find(([pattern]) => pattern.test(request))?.[1](prompt);
}

/**
 * Whether a message is a test phrase, such as "send me a sticker". Such phrases make the role
 * perform an action, or make the reply fail.
 */
export const hasTesterCommand = (message: string): boolean =>
  [...roleActionsByTesterCommand, ...replyFailuresToSimulate].some(([pattern]) =>
    pattern.test(message),
  );

/**
 * Removes earlier tester commands from the prompt, so that the role does not respond to them again.
 * A tester command is a phrase that triggers an action or a failure, such as "send me a sticker".
 */
export const removeEarlierTesterCommands = (prompt: ParsedPrompt): ParsedPrompt => ({
  ...prompt,
  messages: prompt.messages.filter(
    (message, index, { length }) => index === length - 1 || !hasTesterCommand(message),
  ),
});

export const findReplyFailureToSimulate = (messages: string[]): AiJobResult | undefined =>
  replyFailuresToSimulate.find(([pattern]) => pattern.test(getLastMessage(messages)))?.[1];
