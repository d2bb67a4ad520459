import type { ContactVoice, FeatureUseFrequency } from '@/model';

/**
 * The options for how often a role sends voice messages. `title` and `description` are translation
 * keys.
 */
export const VOICE_MESSAGE_FREQUENCIES: readonly {
  value: FeatureUseFrequency;
  title: string;
  description: string;
}[] = [
  {
    value: 'always',
    title: '每条都用语音',
    description: '每条都用语音:每次都发语音条消息，不发文字',
  },
  {
    value: 'sometimes',
    title: '偶尔发一次',
    description: '偶尔语音：文字/语音比例大概5:1，重要内容会优先发送语音',
  },
  {
    value: 'never',
    title: '不要发语音',
    description: '不要发语音:每次都发文字，长按消息可转语音',
  },
];

export const getVoiceMessageFrequency = (voice?: ContactVoice): FeatureUseFrequency =>
  VOICE_MESSAGE_FREQUENCIES.find(({ value }) => value === voice?.frequency)?.value ?? 'never';
