import { i18n } from '@/core/i18n';
import { AUTO_ROUTING_KEY, type RoutingMapping } from './routingMappings';

/** Whether this is the key of the basic model, whose name is in the app's dictionaries. */
export const isBasicModel = (routingKey: string | undefined): boolean =>
  !routingKey || routingKey === AUTO_ROUTING_KEY;

/** Returns the model's name for the user. While the models are loading, returns the key. */
export function getModelName(
  routingKey: string | undefined,
  choices: readonly RoutingMapping[] = [],
): string {
  if (!routingKey || isBasicModel(routingKey)) return i18n.t('auto_name');
  return choices.find((choice) => choice.routingKey === routingKey)?.displayName || routingKey;
}

export const getModelDescription = ({ routingKey, description }: RoutingMapping): string =>
  routingKey === AUTO_ROUTING_KEY ? i18n.t('auto_description') : description;
