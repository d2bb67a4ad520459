export { RedPacketModal } from './red-packets/RedPacketModal';
export { trackRedPacket } from './red-packets/trackRedPacket';
export { openTransfer } from './transfers/openTransfer';
export { CallDurationConfirmModal } from './wallet/call-minutes/CallDurationConfirmModal';
export { orderCallMinutes } from './wallet/call-minutes/orderCallMinutes';
export { PackageChoice } from './wallet/call-minutes/PackageChoice';
export type { TrtcStoreProduct } from './wallet/call-minutes/storeProducts';
export { useCallPackages } from './wallet/call-minutes/useCallPackages';
export { useConfirmedPurchase } from './wallet/call-minutes/useConfirmedPurchase';
