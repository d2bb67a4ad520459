import type { Contact, FeatureUseFrequency } from '@/model';

/**
 * Decides at random whether to enable an action. The probability depends on the role's frequency
 * setting.
 */
export function shouldEnableByFrequency(
  frequency: FeatureUseFrequency | undefined,
  probabilityIfAlways: number,
  sometimes: number,
): boolean {
  if (!frequency || frequency === 'never') return false;
  return Math.random() < (frequency === 'always' ? probabilityIfAlways : sometimes);
}

export interface StickerAndNudgeFrequencies {
  stickersFrequency: FeatureUseFrequency;
  pokeFrequency: FeatureUseFrequency;
}

const convertDisabledFlagToFrequency = (isDisabled?: boolean): FeatureUseFrequency =>
  isDisabled ? 'never' : 'always';

export function getFrequencySettings(
  contact?: Partial<Contact> | null,
): StickerAndNudgeFrequencies {
  if (!contact) return { stickersFrequency: 'sometimes', pokeFrequency: 'sometimes' };
  const { stickersFrequency, pokeFrequency, disableSticker, disableTap } = contact;
  return {
    stickersFrequency: stickersFrequency ?? convertDisabledFlagToFrequency(disableSticker),
    pokeFrequency: pokeFrequency ?? convertDisabledFlagToFrequency(disableTap),
  };
}
