import { i18n } from '@/core/i18n';
import { AUTO_ROUTING_KEY, type RoutingMapping } from './routingMappings';

/** Whether the key stands for the basic model, whose name comes from the app's dictionaries. */
export const isBasicModel = (routingKey: string | undefined): boolean =>
  !routingKey || routingKey === AUTO_ROUTING_KEY;

/**
 * Returns the name of a model as users see it. Falls back to the key while the models are loading.
 */
export function getModelName(
  routingKey: string | undefined,
  choices: readonly RoutingMapping[] = [],
): string {
  if (!routingKey || isBasicModel(routingKey)) return i18n.t('auto_name');
  return choices.find((choice) => choice.routingKey === routingKey)?.displayName || routingKey;
}

export const getModelDescription = ({ routingKey, description }: RoutingMapping): string =>
  routingKey === AUTO_ROUTING_KEY ? i18n.t('auto_description') : description;
