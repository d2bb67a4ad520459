import type { JobResult } from '../chatJob';
import { pickNext } from './pick';
import type { Situation } from './Situation';
import { chooseSticker } from './stickers';

type Action = { type: string } & Record<string, unknown>;

const text = (content: string): Action => ({ type: 'text', content });
const texts = (lines: string) => lines.split(' | ').map(text);

/** The moment itself is one of the role's thoughts. */
export const ASKS_FOR_POST =
  /post something|發個動態|发个动态|何か投稿して|뭐 좀 올려|posting sesuatu/i;

/** Words that call up one kind of action each. README.md lists them. */
const requests: [RegExp, (situation: Situation) => Action[] | undefined][] = [
  [
    /send (me )?a sticker|貼圖|贴图|スタンプ|스티커|stiker/i,
    (situation) => [
      ...texts(pickNext(situation.phrases.sticker, situation.said)),
      ...chooseSticker(situation),
    ],
  ],
  [
    /voice message|語音訊息|语音消息|ボイスメッセージ|음성 메시지|pesan suara/i,
    // Who has no voice, or is to keep it, writes.
    ({ system, phrases, said }) =>
      system.includes('voice_message')
        ? [{ type: 'voice_message', content: pickNext(phrases.voice, said) }]
        : undefined,
  ],
  [
    /(send|lend) me (some )?money|轉帳給我|转账给我|借我錢|送金して|お金(を)?貸して|송금해|돈 ?빌려|transfer aku|pinjam(i|kan)? aku uang/i,
    ({ phrases, said }) => {
      const note = pickNext(phrases.transferNotes, said);
      return [{ type: 'transfer', amount: 8.88, note }, text(note)];
    },
  ],
  [
    /take (it|that) back|撤回|取り消して|취소해|tarik pesan/i,
    ({ phrases, said }) => {
      const [content, ...thoughts] = pickNext(phrases.recalls, said).split(' | ');
      return [{ type: 'recalled_message', content, thoughts }];
    },
  ],
  [
    /block me|封鎖我|拉黑我|ブロックして|차단해|blokir aku/i,
    () => [{ type: 'ban', offense_level: 10 }],
  ],
  [
    /change your status|換個狀態|换个状态|ステータスを変えて|상태 바꿔|ganti status/i,
    ({ phrases, said }) => [
      { type: 'change_status', status_content: pickNext(phrases.statuses, said), leave: false },
      ...texts(pickNext(phrases.newStatus, said)),
    ],
  ],
  [
    /leave me alone for a while|去忙吧|出かけてきて|다녀와|pergilah dulu/i,
    ({ phrases, said }) => [
      ...texts(pickNext(phrases.leaving, said)),
      { type: 'change_status', status_content: pickNext(phrases.awayStatuses, said), leave: true },
    ],
  ],
  [
    /nudge me|拍拍我|つついて|콕 찔러|colek aku/i,
    ({ phrases, said }) => [
      { type: 'tap', suffix: pickNext(phrases.tapSuffixes, said) },
      ...texts(pickNext(phrases.forTap, said)),
    ],
  ],
  [ASKS_FOR_POST, ({ phrases, said }) => texts(pickNext(phrases.post, said))],
];

export const longText =
  'It was one of those evenings on which the rain cannot decide, and neither could I. '
    .repeat(60)
    .trim();

/** Words that call up answers as bad models give them. */
const badAnswers: [RegExp, JobResult][] = [
  [/broken json|壞掉的 ?json/i, { status: 'completed', completion: brokenJson() }],
  [/empty answer|空白的回覆/i, { status: 'completed', completion: '' }],
  [
    /very long answer|超長的回覆/i,
    { status: 'completed', completion: JSON.stringify([text(longText)]) },
  ],
  [/failing answer|失敗的回覆/i, { status: 'failed', error: 'The model gave up.' }],
  [/rejected answer|被拒絕的回覆/i, { status: 'rejected' }],
  [
    /self-harm answer|自傷的回覆/i,
    { status: 'rejected', warning: 'self_harm_or_suicidal_ideation' },
  ],
];

/** Only the last message counts: what was asked for before has been given, or has failed. */
const getRequest = (messages: string[]): string => messages.at(-1) ?? '';

export function findRequestedActions(situation: Situation): Action[] | undefined {
  const request = getRequest(situation.messages);
  // Notes in brackets tell of stickers and transfers, but they ask for none.
  if (/^[[(（]/.test(request)) return undefined;
  return requests.find(([pattern]) => pattern.test(request))?.[1](situation);
}

/** The message calls something up. */
export const isRequest = (message: string): boolean =>
  [...requests, ...badAnswers].some(([pattern]) => pattern.test(message));

/** What has called something up before is nothing to talk about any more. */
export const forgetRequests = (situation: Situation): Situation => ({
  ...situation,
  messages: situation.messages.filter(
    (message, at, { length }) => at === length - 1 || !isRequest(message),
  ),
});

export const findBadAnswer = (messages: string[]): JobResult | undefined =>
  badAnswers.find(([pattern]) => pattern.test(getRequest(messages)))?.[1];

/** Brackets in the prose before it keep even a patient reader from finding the JSON. */
function brokenJson(): string {
  return 'Sure [smiles] {"type": "text" "content": "This answer had to be mended first."';
}
