export { RedPacketModal } from './red-packets/RedPacketModal';
export { trackRedPacketEvent } from './red-packets/trackRedPacketEvent';
export { openMoneyTransferDetails } from './transfers/openMoneyTransferDetails';
export { CallDurationConfirmModal } from './wallet/call-minutes/CallDurationConfirmModal';
export { orderAndPayForCallMinutes } from './wallet/call-minutes/orderAndPayForCallMinutes';
export { CallMinutesPackageList } from './wallet/call-minutes/CallMinutesPackageList';
export type { TrtcStoreProduct } from './wallet/call-minutes/storeProducts';
export { useCallMinutesPackages } from './wallet/call-minutes/useCallMinutesPackages';
export { usePurchaseConfirmation } from './wallet/call-minutes/usePurchaseConfirmation';
