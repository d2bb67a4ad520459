export { RedPacketModal } from './red-packets/RedPacketModal';
export { trackRedPacket } from './red-packets/trackRedPacket';
export { openTransfer } from './transfers/openTransfer';
export { CallDurationConfirmModal } from './wallet/call-minutes/CallDurationConfirmModal';
export {
  purchaseTrtcStoreProduct,
  storeProductsQuery,
  type TrtcStoreProduct,
} from './wallet/call-minutes/storeProducts';
