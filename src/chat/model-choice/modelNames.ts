import { i18n } from '@/core/i18n';
import { DEFAULT_MODEL_KEY, type AiModel } from './aiModels';

/**
 * Whether the key belongs to the default model, which the app calls "Basic". AI requests without a
 * key also use this model.
 */
export const isDefaultAiModelKey = (routingKey: string | undefined): boolean =>
  !routingKey || routingKey === DEFAULT_MODEL_KEY;

/** Returns the name of the model. Returns the key while the models are loading. */
export function getAiModelName(
  routingKey: string | undefined,
  choices: readonly AiModel[] = [],
): string {
  if (!routingKey || isDefaultAiModelKey(routingKey)) return i18n.t('auto_name');
  return choices.find((choice) => choice.routingKey === routingKey)?.displayName || routingKey;
}

export const getAiModelDescription = ({ routingKey, description }: AiModel): string =>
  routingKey === DEFAULT_MODEL_KEY ? i18n.t('auto_description') : description;
