import { createAiModelsQuery } from './aiModels';

export { createAiModelsQuery };
export { getAiModelName, isDefaultAiModelKey } from './modelNames';
export { ModelSheet } from './ModelSheet';
export { ModelSwitch } from './ModelSwitch';
export { ModelSwitchIcon } from './ModelSwitchIcon';

// These names are part of the documented interface. "Modals" is a misspelling of "models".
export { fetchAiModels as getRoutingModals, type AiModel as RoutingMapping } from './aiModels';
export const queryParams = {
  get routingModals() {
    return createAiModelsQuery();
  },
};
