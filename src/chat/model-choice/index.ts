export { getAiModelName, isDefaultAiModelKey } from './modelNames';
export { ModelSheet } from './ModelSheet';
export { ModelSwitch } from './ModelSwitch';
export { ModelSwitchIcon } from './ModelSwitchIcon';
export {
  createAiModelsQuery,
  getRoutingModals,
  queryParams,
  type RoutingMapping,
} from './routingMappings';
