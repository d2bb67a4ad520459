export { BlockedMessageType, type BlockedContact } from './blockedFlow';
export {
  BlockedMessageManager,
  blockedMessageManager,
  cancelBlockedFlows,
} from './BlockedMessageManager';
export { getBlockedScenarioPrompt } from './blockedScenarioPrompt';
export { useBlockedMessage } from './useBlockedMessage';
