/*
 * Joins the lists of pictures from the separate modules into one; importing `./tabs` also wraps
 * Node's module loader, which that module does not undo.
 */
import type { Picture } from '../picture';
import { appIconPictures } from './appIcon';
import { cabinetPictures } from './cabinet';
import { campaignPictures } from './campaign';
import { chatPictures } from './chat';
import { checkInPictures } from './checkIn';
import { creatorPictures } from './creators';
import { giftPictures } from './gifts';
import { openingPictures } from './opening';
import { redPacketPictures } from './redPackets';
import { shopPictures } from './shop';
import { tabPictures } from './tabs';
import { walletPictures } from './wallet';

/**
 * A new module's list has to be spread here too, or its pictures are missing from this array.
 */
export const pictures: Picture[] = [
  ...giftPictures,
  ...shopPictures,
  ...cabinetPictures,
  ...openingPictures,
  ...redPacketPictures,
  ...walletPictures,
  ...checkInPictures,
  ...campaignPictures,
  ...chatPictures,
  ...creatorPictures,
  ...tabPictures,
  ...appIconPictures,
];
