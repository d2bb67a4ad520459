import { BILL_TITLE_GROUP_GENERATE_BRIEF, getAiJson } from '@/ai';
import { truncate } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { configAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import { getBriefCardGenPrompt } from './briefCardPrompt';

const MAX_LENGTH = 150;
const MAX_PERSONA = 100;

/** A card of the role's own words. */
export const buildFallbackBriefCard = ({
  name,
  speakingStyle,
  commonExpressions,
  aiPersona = '',
}: Contact): string =>
  truncate(
    [name, speakingStyle, commonExpressions, truncate(aiPersona, MAX_PERSONA)]
      .filter(Boolean)
      .join('。'),
    MAX_LENGTH,
  );

/** A card that the AI writes. It never fails: the role's own words stand in. */
export async function generateBriefCard(contact: Contact): Promise<string> {
  try {
    const card = await getAiJson(
      [{ role: 'user', content: getBriefCardGenPrompt(contact) }],
      store.get(configAtom),
      'character_card_free',
      { billTitle: BILL_TITLE_GROUP_GENERATE_BRIEF },
    );
    return truncate(card.trim(), MAX_LENGTH) || buildFallbackBriefCard(contact);
  } catch (error) {
    logger.warning('[group] generateBriefCard failed', error);
    return buildFallbackBriefCard(contact);
  }
}
