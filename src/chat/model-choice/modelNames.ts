import { i18n } from '@/core/i18n';
import { AUTO_ROUTING_KEY, type RoutingMapping } from './routingMappings';

/** The app's own choice, which bears the same name whatever the backend offers. */
export const isBasicModel = (routingKey: string | undefined): boolean =>
  !routingKey || routingKey === AUTO_ROUTING_KEY;

/** What the user calls a model: on the pill of the composer, in the list and in messages. */
export function getModelName(
  routingKey: string | undefined,
  choices: readonly RoutingMapping[] = [],
): string {
  if (!routingKey || isBasicModel(routingKey)) return i18n.t('auto_name');
  return choices.find((choice) => choice.routingKey === routingKey)?.displayName || routingKey;
}

export const getModelDescription = ({ routingKey, description }: RoutingMapping): string =>
  routingKey === AUTO_ROUTING_KEY ? i18n.t('auto_description') : description;
