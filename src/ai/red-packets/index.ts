export { injectRedPacketAction } from './injectRedPacketAction';
export { getRedPacketActivity, getRedPacketIdToPass } from './redPacketActivity';
export * from './redPacketApi';
export { requestRedPacketFromServer } from './requestRedPacketFromServer';
