interface FallbackReplies {
  /** Said when the role heard speech but could not recognize the words. */
  unintelligible: string;
  /** Said when no reply could be generated. */
  failed: string;
}

const englishReplies: FallbackReplies = {
  unintelligible: 'I can hear that you are speaking, but I cannot make out the words.',
  failed: 'Sorry, I lost my thread. Could you say that again?',
};

/**
 * Fixed replies for calls, by the role's language. Used if the user's words were not recognized or
 * the model has failed.
 */
const fallbackReplies: Record<string, FallbackReplies> = {
  en: englishReplies,
  zh: {
    unintelligible: '我聽得到你在說話，但是聽不清楚內容。',
    failed: '不好意思，我剛剛恍神了，可以再說一次嗎？',
  },
  id: {
    unintelligible: 'Aku mendengar kamu berbicara, tetapi kata-katanya tidak jelas.',
    failed: 'Maaf, pikiranku tadi melayang. Bisa kamu ulangi?',
  },
  ja: {
    unintelligible: '声は聞こえているんだけど、言葉が聞き取れない。',
    failed: 'ごめん、ちょっとぼんやりしてた。もう一度言ってくれる？',
  },
  ko: {
    unintelligible: '목소리는 들리는데, 무슨 말인지 잘 안 들려.',
    failed: '미안, 잠깐 딴생각했어. 다시 말해 줄래?',
  },
};

export const getFallbackReplies = (language: string): FallbackReplies =>
  fallbackReplies[language] ?? englishReplies;
