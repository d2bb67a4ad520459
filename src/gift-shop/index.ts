export { getGiftCabinetList, getGiftList, type GiftCabinetPage } from './catalogue/giftApi';
export { GiftCabinetVoiceStatus, type GiftCabinetRecord } from './catalogue/records';
