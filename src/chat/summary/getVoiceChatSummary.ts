import { getAiJson, stripSensitiveWords } from '@/ai';
import { logger } from '@/core/diagnostics';
import { checkText } from '@/core/moderation';
import type { ChatConfig } from '@/model';
import { getVoiceChatSummaryPrompt, type VoiceChat } from './voiceChatSummaryPrompt';

/** A refused text goes on without the words that the moderation names. */
async function withoutRefusedWords(text: string): Promise<string> {
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  return isApproved || !hint?.length ? text : stripSensitiveWords(text, hint);
}

async function checkTranscript(transcript: string): Promise<string> {
  try {
    return await withoutRefusedWords(transcript);
  } catch (error) {
    logger.warning('[VoiceChatSummary] pre-check failed', error);
    return transcript;
  }
}

/** What a role should remember of a voice call; empty when there is nothing. It never rejects. */
export async function getVoiceChatSummary(
  transcript: string,
  voiceChat: VoiceChat,
  config: Pick<ChatConfig, 'routingKey'>,
): Promise<string> {
  if (!transcript.trim()) return '';
  const checked = await checkTranscript(transcript);
  if (!checked.trim()) return '';
  try {
    const summary = await getAiJson(
      [
        { role: 'system', content: getVoiceChatSummaryPrompt(voiceChat) },
        { role: 'user', content: checked },
      ],
      config,
      'summary',
    );
    return summary.trim() && (await withoutRefusedWords(summary.trim()));
  } catch (error) {
    logger.warning('[VoiceChatSummary] failed', error);
    return '';
  }
}
