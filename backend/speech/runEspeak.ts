import { runProgram } from './runProgram';
import { chooseServerVoice } from './speechSynthesis';
import type { SpeechRequest } from './speechSynthesis';

/** A voice variant of `espeak-ng`, the pitch (0 to 99) and the speed in words per minute. */
type VoiceStyle = [variant: string, pitch: number, speed: number];

const voiceStyles: Record<string, VoiceStyle> = {
  m001: ['m3', 45, 145],
  m002: ['m7', 12, 130],
  m003: ['m1', 68, 170],
  m004: ['m2', 25, 125],
  m005: ['whisper', 50, 125],
  m006: ['m4', 60, 178],
  f001: ['f2', 38, 125],
  f002: ['f4', 30, 145],
  f003: ['f5', 50, 130],
  f004: ['f3', 72, 155],
  f005: ['f1', 78, 182],
  f006: ['f2', 25, 140],
};

/**
 * Names of languages in the synthesizer. Japanese is missing, because the synthesizer does not
 * support it.
 */
const espeakLanguageNames: Record<string, string> = {
  en: 'en-us',
  zh: 'cmn-latn-pinyin',
  id: 'id',
  ko: 'ko',
  es: 'es',
  fr: 'fr-fr',
};

/**
 * Converts text to speech with the program `espeak-ng`. Resolves to a WAV file, or to undefined if
 * the program is not installed or the language is not supported.
 */
export async function runEspeak(
  { text, voice }: SpeechRequest,
  language: string,
): Promise<Buffer | undefined> {
  const languageName = espeakLanguageNames[language];
  const voiceStyle =
    voiceStyles[voice] ?? voiceStyles[chooseServerVoice(voice, Object.keys(voiceStyles))];
  if (!languageName || !voiceStyle) return undefined;
  const [variant, pitch, speed] = voiceStyle;
  const options = ['-v', `${languageName}+${variant}`, '-p', String(pitch), '-s', String(speed)];
  return runProgram('espeak-ng', [...options, '--stdin', '--stdout'], text);
}
