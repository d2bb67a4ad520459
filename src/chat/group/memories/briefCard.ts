import { BILL_TITLE_GROUP_GENERATE_BRIEF, getAiJson } from '@/ai';
import { truncate } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { atomStore, configAtom } from '@/core/state';
import type { Contact } from '@/model';
import { getBriefCardGenPrompt } from './getBriefCardGenPrompt';

const MAX_BRIEF_CARD_LENGTH = 150;
const MAX_PERSONA_LENGTH = 100;

/**
 * Builds a role's brief card, a short description for the AI, from the role's settings. Used while
 * the role has no card that was written by the AI.
 */
export const buildFallbackBriefCard = ({
  name,
  speakingStyle,
  commonExpressions,
  aiPersona = '',
}: Contact): string =>
  truncate(
    [name, speakingStyle, commonExpressions, truncate(aiPersona, MAX_PERSONA_LENGTH)]
      .filter(Boolean)
      .join('。'),
    MAX_BRIEF_CARD_LENGTH,
  );

/**
 * Requests the brief card of a role (a short description) from the AI. If that fails, builds the
 * card from the role's settings. Never rejects.
 */
export async function generateBriefCard(contact: Contact): Promise<string> {
  try {
    // Despite the name of the function, the AI returns the card as plain text.
    const card = await getAiJson(
      [{ role: 'user', content: getBriefCardGenPrompt(contact) }],
      atomStore.get(configAtom),
      'character_card_free',
      { billTitle: BILL_TITLE_GROUP_GENERATE_BRIEF },
    );
    return truncate(card.trim(), MAX_BRIEF_CARD_LENGTH) || buildFallbackBriefCard(contact);
  } catch (error) {
    logger.warning('[group] generateBriefCard failed', error);
    return buildFallbackBriefCard(contact);
  }
}
