import type { Contact, Frequency } from '@/model';

/**
 * Decides at random whether something is enabled this time, according to a role's frequency
 * setting.
 */
export function shouldEnableByFrequency(
  frequency: Frequency | undefined,
  always: number,
  sometimes: number,
): boolean {
  if (!frequency || frequency === 'never') return false;
  return Math.random() < (frequency === 'always' ? always : sometimes);
}

/** How often a role sends stickers and nudges the user. */
export interface FrequencySettings {
  stickersFrequency: Frequency;
  pokeFrequency: Frequency;
}

const fromOldFlag = (isDisabled?: boolean): Frequency => (isDisabled ? 'never' : 'always');

export function getFrequencySettings(contact?: Partial<Contact> | null): FrequencySettings {
  if (!contact) return { stickersFrequency: 'sometimes', pokeFrequency: 'sometimes' };
  const { stickersFrequency, pokeFrequency, disableSticker, disableTap } = contact;
  return {
    stickersFrequency: stickersFrequency ?? fromOldFlag(disableSticker),
    pokeFrequency: pokeFrequency ?? fromOldFlag(disableTap),
  };
}
