export { getGiftCabinetList, type GiftCabinetPage } from './cabinet/receivedGifts';
export { getGiftList } from './catalogue/giftApi';
export { GiftCabinetVoiceStatus, type GiftCabinetRecord } from './catalogue/records';
export { GiftOpenOverlay } from './opening/GiftOpenOverlay';
export type { PageTrackInfo } from './opening/useOpenedGiftTracking';
export { useGiftOrderRecovery } from './purchase/useGiftOrderRecovery';
