export { injectRedPacketAction, requestRedPacketAction } from './injectRedPacketAction';
export { getRedPacketActivity, getRedPacketIdToPass } from './redPacketActivity';
export * from './redPacketApi';
