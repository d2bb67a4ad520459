export { injectRedPacketAction, requestRedPacketFromServer } from './injectRedPacketAction';
export { getRedPacketActivity, getRedPacketIdToPass } from './redPacketActivity';
export * from './redPacketApi';
