export { RedPacketModal } from './red-packets/RedPacketModal';
export { trackRedPacketEvent } from './red-packets/trackRedPacketEvent';
export { openTransfer } from './transfers/openTransfer';
export { CallDurationConfirmModal } from './wallet/call-minutes/CallDurationConfirmModal';
export { orderCallMinutes } from './wallet/call-minutes/orderCallMinutes';
export { CallPackageChoice } from './wallet/call-minutes/CallPackageChoice';
export type { TrtcStoreProduct } from './wallet/call-minutes/storeProducts';
export { useCallPackages } from './wallet/call-minutes/useCallPackages';
export { useConfirmedPurchase } from './wallet/call-minutes/useConfirmedPurchase';
