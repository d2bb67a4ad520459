export { RedPacketModal } from './red-packets/RedPacketModal';
export { trackRedPacketEvent } from './red-packets/trackRedPacketEvent';
export { openTransfer } from './transfers/openTransfer';
export { CallDurationConfirmModal } from './wallet/call-minutes/CallDurationConfirmModal';
export { orderCallMinutes } from './wallet/call-minutes/orderCallMinutes';
export { CallMinutesPackageList } from './wallet/call-minutes/CallMinutesPackageList';
export type { TrtcStoreProduct } from './wallet/call-minutes/storeProducts';
export { useCallMinutesPackages } from './wallet/call-minutes/useCallMinutesPackages';
export { usePurchaseConfirmation } from './wallet/call-minutes/usePurchaseConfirmation';
