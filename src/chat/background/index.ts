export { BACKGROUND_MESSAGE_KEYS } from './backgroundTypes';
export { buildBackgroundHistoryContext } from './buildBackgroundHistoryContext';
export { getBackgroundPrompt } from './getBackgroundPrompt';
export { isBackgroundMessageEligible } from './isBackgroundMessageEligible';
export { clearBackgroundMessageInterval, useBackgroundMessage } from './useBackgroundMessage';
