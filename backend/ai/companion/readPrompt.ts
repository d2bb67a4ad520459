import type { ChatJob } from '../chatJob';
import { choosePhrasebook } from './phrases';
import type { Phrasebook } from './phrases';

/** What the companion understands of a job. */
export interface Situation {
  system: string;
  phrases: Phrasebook;
  /** What the user has written since the role last spoke, message by message. */
  messages: string[];
  /** The same as one text. */
  words: string;
  /** What the role has said before. */
  said: string;
  name: string;
  /** Sentences about the role that it can say itself. */
  facts: string[];
  /** Phrases that the role likes to use. */
  habits: string[];
  /** The user has just given the chat other bubbles. */
  hasNewBubbles: boolean;
}

/** The reminder of language and time that ends a request, and other notes that are no chat. */
const isNote = (content: string) =>
  /^(\[(系统指令|当前时间)|補充已確認事件：|再次提醒，必須使用)/.test(content);

/** The app tells of it in the language of its screens. */
const NEW_BUBBLES =
  /changed the chat bubble style|更[換换]了聊天[氣气]泡|バブルスタイルを変更|말풍선 스타일을 바꿨|mengganti gaya gelembung/;

/** `before` is what the role has said last, which the app may not know yet. */
export function readPrompt({ messages }: ChatJob, before = ''): Situation {
  const system = messages
    .filter(({ role }) => role === 'system')
    .map(({ content }) => content)
    .join('\n\n');
  const talk = messages.filter(({ role, content }) => role !== 'system' && !isNote(content));
  const lastSpoke = talk.findLastIndex(({ role }) => role === 'assistant');
  const news = talk.slice(lastSpoke + 1).map(({ content }) => toWords(content));
  const words = news.join('\n');
  const notes = messages.filter(({ content }) => isNote(content)).map(({ content }) => content);
  const phrases = choosePhrasebook([...notes, system], words);
  // On the phone the user's persona has the same label as the role's.
  const own = system.split('## 對方資訊')[0] ?? '';
  return {
    system,
    phrases,
    messages: news,
    words,
    said: talk
      .filter(({ role }) => role === 'assistant')
      .map(({ content }) => content)
      .concat(before || [])
      .join('\n'),
    name: readName(system),
    facts: toSentences(readField(own, ['角色设定', '角色設定', '核心人設'])).map((sentence) =>
      phrases.toFirstPerson(sentence),
    ),
    habits: readField(own, ['常用口头禅', '常用口頭禪'])
      .split(/[;；\n]/)
      .map((habit) => habit.trim())
      .filter(Boolean)
      .map(withFullStop),
    hasNewBubbles: [system, ...notes].some((text) => NEW_BUBBLES.test(text)),
  };
}

/** Without the quote before a message, and without the note around spoken words. */
const toWords = (content: string) =>
  content
    .replace(/^\[引用.*?的訊息：「.*?」\]/, '')
    .replace(/^\(对方发送了一段语音，语音内容是: (.*)\)$/, '$1');

export const withFullStop = (phrase: string) =>
  /[.!?。！？…]$/.test(phrase) ? phrase : phrase + (/[\u3040-\u9fff]$/.test(phrase) ? '。' : '.');

const readName = (system: string) =>
  (/扮演 (.+?) 生成/.exec(system) ??
    /角色姓名："(.+?)"/.exec(system) ??
    /你是 ([^\s（(，]+)/.exec(system))?.[1] ?? '';

/** The text after a label, up to the next label, heading or note of what is not set. */
export function readField(system: string, labels: string[]): string {
  const field = new RegExp(
    `^(?:${labels.join('|')})：(.*(?:\\n(?!#|你还没有设置|[\\u4e00-\\u9fff／]{2,8}：).*)*)`,
    'm',
  ).exec(system)?.[1];
  return field?.startsWith('"')
    ? (JSON.parse(field.split('\n')[0] ?? '""') as string)
    : (field ?? '');
}

export const splitSentences = (text: string): string[] =>
  text
    .split(/(?<=[.!?])\s+|(?<=[。！？])|\n/)
    .map((sentence) => sentence.trim())
    .filter(Boolean);

/** Only the first paragraph tells of the role's life; what follows is how it thinks and acts. */
export const toSentences = (persona: string): string[] =>
  splitSentences(persona.split(/\n\s*\n/)[0] ?? '').filter(({ length }) => length < 200);
