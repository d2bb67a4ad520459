import type { Locale } from '../../http/texts';
import { isUserUpset } from './mood';
import { phrasebooks } from './phrases';
import type { Topic } from './phrases';
import { findTopic } from './topics';

const locales: Locale[] = ['en', 'zh-TW', 'ja', 'ko', 'id'];

/**
 * The first questions that people ask a role, in all languages: English, Chinese, Japanese, Korean
 * and Indonesian.
 */
const questions: [Topic, ...string[]][] = [
  ['andYou', 'good, and you?', '還不錯，你呢？', '元気だよ。君は？', '좋아. 너는?', 'baik, kamu?'],
  [
    'choice',
    'cats or dogs?',
    '貓還是狗？',
    '海と山、どっち？',
    '바다 아니면 산?',
    'laut atau gunung?',
  ],
  ['ownName', "what's your name?", '你叫什麼名字', '名前は？', '이름이 뭐야?', 'siapa namamu?'],
  ['age', 'how old are you?', '你幾歲', '何歳？', '몇 살이야?', 'umur kamu berapa?'],
  [
    'dwelling',
    'where do you live?',
    '你住哪',
    'どこに住んでる？',
    '어디 살아?',
    'kamu tinggal di mana?',
  ],
  [
    'ownDay',
    'what did you do today?',
    '你今天做了什麼',
    '今日は何したの？',
    '오늘 뭐 했어?',
    'hari ini ngapain aja?',
  ],
  ['rest', 'did you sleep well?', '昨晚睡得好嗎', 'よく眠れた？', '잘 잤어?', 'tidurmu nyenyak?'],
  [
    'plans',
    'any plans for the weekend?',
    '週末有什麼計畫',
    '週末の予定は？',
    '주말에 뭐 해?',
    'akhir pekan ada rencana?',
  ],
  ['meal', 'have you eaten?', '吃飯了嗎', 'ごはん食べた？', '밥 먹었어?', 'udah makan belum?'],
  [
    'musing',
    'what are you thinking?',
    '你在想什麼',
    '何考えてるの？',
    '무슨 생각 해?',
    'lagi mikirin apa?',
  ],
  [
    'fondness',
    'do you miss me?',
    '你會想我嗎',
    '私のこと好き？',
    '나 보고 싶었어?',
    'kamu kangen aku nggak?',
  ],
  ['grudge', 'are you mad at me?', '你生我的氣嗎？', '怒ってる？', '화났어?', 'kamu marah?'],
  [
    'proposal',
    'be my girlfriend',
    '當我女朋友好不好',
    '付き合ってくれる？',
    '우리 사귀자',
    'jadi pacarku ya?',
  ],
  [
    'selfDoubt',
    'am I too much?',
    '我是不是很難相處',
    '私って重いかな？',
    '내가 이상한 걸까?',
    'apa aku terlalu egois?',
  ],
  ['partner', 'are you single?', '你單身嗎', '彼女いるの？', '여자친구 있어?', 'kamu punya pacar?'],
  ['song', 'sing for me', '唱歌給我聽', '歌って', '노래 불러줘', 'nyanyi dong'],
  [
    'favourite',
    "what's your favourite colour?",
    '你最喜歡什麼顏色',
    '好きな色は？',
    '무슨 색 좋아해?',
    'warna favorit kamu apa?',
  ],
  [
    'experience',
    'have you been to Japan?',
    '你有去過日本嗎',
    '京都行ったことある？',
    '일본 가봤어?',
    'pernah ke Jepang?',
  ],
];

it.each(questions)('recognizes questions about %s in all languages', (topic, ...asked) => {
  const found = asked.map((text, at) => findTopic(text, phrasebooks[locales[at]!].patterns));
  expect(found).toEqual(locales.map(() => topic));
});

it.each<[Locale, string, Topic | undefined]>([
  ['en', "I'm a nurse in a children's hospital", undefined],
  ['en', 'What do you do?', undefined],
  ['en', 'I hate cheese', undefined],
  ['en', "I'm not sad", undefined],
  ['zh-TW', '我不難過', undefined],
  ['zh-TW', '你好可愛', 'compliment'],
  ['zh-TW', '老闆叫我加班', 'tiredness'],
  ['zh-TW', '吵死了', undefined],
  ['zh-TW', '我的貓昨天死了', 'grief'],
  ['en', 'My phone died', undefined],
  ['en', 'she likes yellow', undefined],
  ['en', 'my boss yelled at me lol', 'laughter'],
  ['ja', '病院で働いてる', undefined],
  ['ja', '辛いものは苦手', undefined],
  ['ko', '비 오는 날 좋아해?', 'weather'],
  ['ko', '회사에 좋아하는 사람이 있어', 'romance'],
  ['id', 'aku perawat di rumah sakit anak', undefined],
  ['id', 'aku suka sama teman kantor', 'romance'],
])('in %s, "%s" has the topic %s', (locale, text, topic) => {
  expect(findTopic(text, phrasebooks[locale].patterns)).toBe(topic);
});

it.each<[string[], boolean]>([
  [['My dog died', 'He was twelve', 'He liked snow', 'Anyway'], true],
  [['I am scared she will fire me', 'I will tell her tomorrow'], true],
  [['I am scared she will fire me', 'You think so?', 'I will tell her tomorrow'], false],
  [['What are you afraid of?', 'I see'], false],
])('determines the mood from the last messages: %j', (messages, isHeavy) => {
  expect(isUserUpset(messages, phrasebooks.en.patterns)).toBe(isHeavy);
});
