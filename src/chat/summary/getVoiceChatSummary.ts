import { stripSensitiveWords } from '@/ai';
import { logger } from '@/core/diagnostics';
import { checkText } from '@/core/moderation';
import type { ChatConfig } from '@/model';
import { requestSummary } from './requestSummary';
import {
  FALLBACK_ROLE_NAME,
  FALLBACK_USER_NAME,
  getVoiceChatSummaryPrompt,
  type VoiceCallDetails,
} from './voiceChatSummaryPrompt';

/** Something that the user or the role has said in a voice call. */
export interface TranscriptItem {
  /** The id of the user or of the role. */
  sender: string;
  text: string;
}

/** Formats the transcript of a voice call, with one line for each item, such as "Mio: Hello". */
export const formatTranscriptText = (
  items: readonly TranscriptItem[],
  userId: string,
  userName?: string,
  roleName?: string,
): string =>
  items
    .filter(({ text }) => text.trim())
    .map(({ sender, text }) => {
      const speaker =
        sender === userId ? userName || FALLBACK_USER_NAME : roleName || FALLBACK_ROLE_NAME;
      return `${speaker}: ${text}`;
    })
    .join('\n');

/**
 * If moderation refuses the text but names no words, keeps the whole text, so that the role can
 * remember what was said. Rejects if moderation is unavailable.
 */
async function removeSensitiveWords(text: string): Promise<string> {
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  return isApproved || !hint?.length ? text : stripSensitiveWords(text, hint);
}

/**
 * If moderation is unavailable, returns the transcript unchanged. This is safe, because only the AI
 * reads the transcript, and the summary is moderated separately.
 */
async function tryRemoveSensitiveWords(transcript: string): Promise<string> {
  try {
    return await removeSensitiveWords(transcript);
  } catch (error) {
    logger.warning('[VoiceChatSummary] pre-check failed', error);
    return transcript;
  }
}

/**
 * Never rejects. Resolves to an empty string if there is nothing to summarize or a request fails.
 */
export async function getVoiceChatSummary(
  transcript: string,
  voiceChat: VoiceCallDetails,
  config: Pick<ChatConfig, 'routingKey'>,
): Promise<string> {
  if (!transcript.trim()) return '';
  const checkedTranscript = await tryRemoveSensitiveWords(transcript);
  if (!checkedTranscript.trim()) return '';
  try {
    const prompt = getVoiceChatSummaryPrompt(voiceChat);
    const summary = (await requestSummary(prompt, checkedTranscript, config)).trim();
    return summary ? await removeSensitiveWords(summary) : '';
  } catch (error) {
    logger.warning('[VoiceChatSummary] failed', error);
    return '';
  }
}
