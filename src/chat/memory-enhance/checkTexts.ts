import { stripSensitiveWords } from '@/ai';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { toast } from '@/platform/toast';

/** The text without the words that may not stand in it; nothing when it was refused as a whole. */
async function checkOne(text: string, refusal: string): Promise<string | undefined> {
  if (!text) return text;
  const { isApproved, hint } = await checkText(text, 'PERSONA_INPUT');
  if (isApproved) return text;
  if (hint?.length) return stripSensitiveWords(text, hint);
  toast.error(i18n.t(refusal));
  return undefined;
}

interface SummaryTexts {
  prompt: string;
  summary: string;
}

/** Nothing when one of them has to be written anew, of which the user is told. */
export async function checkTexts(texts: SummaryTexts): Promise<SummaryTexts | undefined> {
  const prompt = await checkOne(texts.prompt.trim(), '提示词包含敏感词，请修改后重试');
  if (prompt === undefined) return undefined;
  const summary = await checkOne(texts.summary.trim(), '总结内容包含敏感词，请修改后重试');
  return summary === undefined ? undefined : { prompt, summary };
}
