interface Excuses {
  /** The role heard the user, but no words. */
  unclear: string;
  /** No answer could be made. */
  speechless: string;
}

const english: Excuses = {
  unclear: 'I can hear that you are speaking, but I cannot make out the words.',
  speechless: 'Sorry, I lost my thread. Could you say that again?',
};

/** What a role says when it cannot answer, by language. */
const excuses: Record<string, Excuses> = {
  en: english,
  zh: {
    unclear: '我聽得到你在說話，但是聽不清楚內容。',
    speechless: '不好意思，我剛剛恍神了，可以再說一次嗎？',
  },
  id: {
    unclear: 'Aku mendengar kamu berbicara, tetapi kata-katanya tidak jelas.',
    speechless: 'Maaf, pikiranku tadi melayang. Bisa kamu ulangi?',
  },
  ja: {
    unclear: '声は聞こえているんだけど、言葉が聞き取れない。',
    speechless: 'ごめん、ちょっとぼんやりしてた。もう一度言ってくれる？',
  },
  ko: {
    unclear: '목소리는 들리는데, 무슨 말인지 잘 안 들려.',
    speechless: '미안, 잠깐 딴생각했어. 다시 말해 줄래?',
  },
};

export const getExcuses = (language: string): Excuses => excuses[language] ?? english;
