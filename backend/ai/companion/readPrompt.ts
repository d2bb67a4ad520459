import type { ChatJob } from '../chatJob';
import { choosePhrasebook, phrasebooks, recognise } from './phrases';
import type { Phrasebook } from './phrases';
import { isGame } from './games';
import { isConsoling, isElated, isHeavyTalk } from './mood';
import { toSentences, withFullStop } from './sentences';
import type { Situation } from './Situation';
import { findNickname, readTold } from './told';
import { toReadable } from './topics';
import { unfoldHistory } from './unfoldHistory';

/** The reminder of language and time that ends a request, and other notes that are no chat. */
const isReminder = (content: string) =>
  /^(\[(系统指令|当前时间)|補充已確認事件：|再次提醒，必須使用)/.test(content);

/** The app tells of it in the language of its screens. */
const NEW_BUBBLES =
  /changed the chat bubble style|更[換换]了聊天[氣气]泡|バブルスタイルを変更|말풍선 스타일을 바꿨|mengganti gaya gelembung/;

/** The note that asks for a reaction, and how the chat tells of it, unless it happened further up. */
const TAKEN_BACK = { note: /^补充事件：用户刚刚撤回/m, words: '(对方撤回了一条消息)' };

/**
 * `before` is what the role has said last, which the app may not know yet. `userMessages` are the
 * user's last messages, some of which the prompt may no longer contain.
 */
export function readPrompt(job: ChatJob, before = '', userMessages: string[] = []): Situation {
  const messages = unfoldHistory(job.messages);
  const system = messages
    .filter(({ role }) => role === 'system')
    .map(({ content }) => content)
    .join('\n\n');
  const reminders = messages.map(({ content }) => content).filter(isReminder);
  const talk = messages.filter(({ role, content }) => role !== 'system' && !isReminder(content));
  const start = talk.findLastIndex(({ role }) => role === 'assistant') + 1;
  const raw = talk.slice(start).map(({ content }) => toWords(content));
  if (TAKEN_BACK.note.test(system) && !raw.some((words) => words.startsWith('(对方撤回'))) {
    raw.push(TAKEN_BACK.words);
  }
  const phrases = choosePhrasebook([...reminders, system], raw.join('\n'));
  const heard = recognise(raw.join('\n'), phrases) ?? phrases;
  const hear = (words: string) => toReadable(words, heard);
  const news = raw.map(hear);
  const earlier = talk
    .slice(0, start)
    .filter(({ role }) => role === 'user')
    .map(({ content }) => hear(toWords(content)));
  const last = talk[start - 1]?.content ?? '';

  // On the phone the user's persona has the same label as the role's.
  const own = system.split('## 對方資訊')[0] ?? '';
  const memories = readField(own, ['记忆', '記憶']);
  const told = readTold({ earlier, memories, system }, heard);
  const toldBefore = readTold({ earlier: userMessages, memories: '', system: '' }, heard);
  const isNoName = (sentence: string) => !heard.hearing.callsSelf.test(sentence);
  const said = talk
    .filter(({ role }) => role === 'assistant')
    .map(({ content }) => content)
    .concat(before || [])
    .join('\n');
  const role = readRole(own, phrases, readName(system));
  return {
    system,
    phrases,
    hearing: heard.hearing,
    messages: news,
    words: news.join('\n'),
    said,
    name: readName(system),
    age: /^\d{1,3}$/.exec(readField(own, ['年龄']).trim())?.[0] ?? findAge(role.facts),
    userName: findNickname([...news, ...told, ...toldBefore], heard) || readUserName(system),
    date: /当前时间：(\S+)/.exec(reminders.join('\n'))?.[1] ?? '',
    time: /当前时间：\S+ (\d\d:\d\d)/.exec(reminders.join('\n'))?.[1] ?? '',
    ...role,
    previous: [...earlier, ...news].at(-2) ?? '',
    told: told.filter(isNoName),
    toldBefore: toldBefore.filter(isNoName),
    question: /[?？]\s*$/.test(last) || isGame(last, phrases) ? last : '',
    isHeavy:
      !isElated(news.at(-1) ?? '') &&
      (isHeavyTalk([...earlier, ...news], heard.hearing) || isConsoling(said, phrases)),
    isSpoken: system.includes('即時語音通話'),
    canEcho: heard === phrases,
    hasNewBubbles: [system, ...reminders].some((text) => NEW_BUBBLES.test(text)),
  };
}

/** Pronouns that replace the role's name at the beginning of a sentence. */
const pronouns = new Map([
  [phrasebooks.en, 'She'],
  [phrasebooks['zh-TW'], '她'],
  [phrasebooks.ja, '彼'],
  [phrasebooks.ko, '그'],
  [phrasebooks.id, 'Dia'],
]);

/** Matches ages, as in "I am 24 years old", "I am 26, a baker" or 「我28歲」. */
const AGE =
  /\b(\d{1,3})(?=[ -]years?[ -]old|\s?(?:歲|岁|歳|才|살|tahun))|(?:\bI am |, )(\d\d)(?=[,.]| and\b)/;

const findAge = (facts: string[]): string =>
  AGE.exec(facts.join(' '))?.slice(1).find(Boolean) ?? '';

/** What the role can say of itself. Its author may have written that in another language. */
function readRole(
  system: string,
  phrases: Phrasebook,
  name: string,
): Pick<Situation, 'facts' | 'habits'> {
  const isOfName = (sentence: string) =>
    name !== '' && sentence.startsWith(name) && !/^[a-z]/i.test(sentence.slice(name.length));
  const hasLatinLetters = phrases === phrasebooks.en || phrases === phrasebooks.id;
  const isSpoken = (text: string) =>
    text && recognise(text, phrases) === phrases && (hasLatinLetters || !/^[ -~]+$/.test(text));
  return {
    facts: toSentences(readField(system, ['角色设定', '角色設定', '核心人設']))
      .filter(isSpoken)
      .map((sentence) =>
        isOfName(sentence) ? pronouns.get(phrases) + sentence.slice(name.length) : sentence,
      )
      .map((sentence) => withFullStop(phrases.toFirstPerson(sentence))),
    habits: readField(system, ['常用口头禅', '常用口頭禪'])
      .split(/[;；\n]/)
      .map((habit) => habit.trim())
      .filter(isSpoken)
      .map(withFullStop),
  };
}

/** Without what the app puts around a message that a role decides on, quotes or has listened to. */
const toWords = (content: string) =>
  content
    .replace(/^# 本次決定的資料\n[^]*?\n對方傳來的訊息：([^]*?)\n相關對話：[^]*$/, '$1')
    .replace(/^\[引用.{1,100}?的訊息：「.*?」\]/, '')
    .replace(/^\(对方发送了一段语音，语音内容是: (.*)\)$/, '$1')
    .trim();

const readName = (system: string) =>
  (/扮演 (.+?)(?: 生成|，主動)/.exec(system) ??
    /角色姓名："(.+?)"/.exec(system) ??
    /你是 ([^\s（(，]+)/.exec(system))?.[1] ?? '';

const readUserName = (system: string): string =>
  (/User 姓名："(.+?)"/.exec(system) ??
    /(?:## 对方信息|對方資訊：)\n(?![^\n]{2,6}：)([^\n（(\u00a0]+)/.exec(system))?.[1]?.trim() ??
  '';

/** How memories begin in Chinese, as labels do. */
const MEMORY = phrasebooks['zh-TW'].memory.replace('{words}', '');

/** The text after a label, up to the next label, heading or note of what is not set. */
export function readField(system: string, labels: string[]): string {
  const field = new RegExp(
    `^(?:${labels.join('|')})：(.*(?:\\n(?!#|你还没有设置|(?!${MEMORY})[\\u4e00-\\u9fff／]{2,8}：).*)*)`,
    'm',
  ).exec(system)?.[1];
  return field?.startsWith('"')
    ? (JSON.parse(field.split('\n')[0] ?? '""') as string)
    : (field ?? '');
}
