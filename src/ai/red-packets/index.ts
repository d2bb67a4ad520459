export { injectRedPacketAction, requestRedPacketForReply } from './injectRedPacketAction';
export { getRedPacketActivity, getRedPacketIdToPass } from './redPacketActivity';
export * from './redPacketApi';
