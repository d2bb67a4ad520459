export { injectRedPacketAction, type InjectedRedPacket } from './injectRedPacketAction';
export { getRedPacketActivity, getRedPacketIdToPass } from './redPacketActivity';
export * from './redPacketApi';
