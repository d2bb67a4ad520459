import { i18n } from '@/core/i18n';
import { AUTO_ROUTING_KEY, type RoutingMapping } from './routingMappings';

/** What the user calls a model: on the pill of the composer, in the list and in messages. */
export function getModelName(
  routingKey: string | undefined,
  choices: readonly RoutingMapping[] = [],
): string {
  if (!routingKey || routingKey === AUTO_ROUTING_KEY) return i18n.t('auto_name');
  return choices.find((choice) => choice.routingKey === routingKey)?.displayName || routingKey;
}

export const getModelDescription = ({ routingKey, description }: RoutingMapping): string =>
  routingKey === AUTO_ROUTING_KEY ? i18n.t('auto_description') : description;
