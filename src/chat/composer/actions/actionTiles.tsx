import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { setActiveCommunityRoleId } from '@/core/state';
import type { Contact } from '@/model';
import {
  ChatBarGiftShopIcon,
  CommunityMenuIcon,
  Picture,
  TransferSvg,
  VoiceCallSvg,
} from '@/ui/icons';
import type { RedDotType } from '@/ui/kit/shared/RedDot';
import { choosePicture } from './choosePicture';
import { startCall } from './startCall';

interface TilePress {
  contactId: string;
  contact?: Contact;
  onImageSelected: (uri: string) => void;
}

export interface ActionTile {
  /** For analytics. */
  name: string;
  /** A translation key. */
  label: string;
  /** The screens that it opens. Without them there is no such tile. */
  screens: string[];
  /** The new feature that is seen with the first press. */
  marks?: RedDotType;
  hasDot?: boolean;
  isOffered?: (contact?: Contact) => boolean;
  drawIcon: (color: string, tileColor: string) => ReactNode;
  press: (given: TilePress) => void;
}

export const PICTURE_TILE = 'image_upload';

export const ACTION_TILES: readonly ActionTile[] = [
  {
    name: 'voice_call',
    label: '语音通话',
    screens: ['/trtc/call', '/chat/voice'],
    drawIcon: (color) => <VoiceCallSvg color={color} />,
    press: ({ contactId, contact }) => void startCall(contactId, contact),
  },
  {
    name: PICTURE_TILE,
    label: '图片',
    screens: [],
    drawIcon: (color) => <Picture color={color} />,
    press: ({ contactId, onImageSelected }) => void choosePicture(contactId, onImageSelected),
  },
  {
    name: 'transfer',
    label: '转账',
    screens: ['/transfer'],
    drawIcon: (color, tileColor) => <TransferSvg color={color} innerColor={tileColor} />,
    press: ({ contactId }) => router.push({ pathname: '/transfer', params: { contactId } }),
  },
  {
    name: 'gift',
    label: '礼物商店',
    screens: ['/gift-shop'],
    marks: 'gift_shop',
    drawIcon: (color) => <ChatBarGiftShopIcon color={color} />,
    press: ({ contactId }) => router.push({ pathname: '/gift-shop', params: { contactId } }),
  },
  {
    name: 'community',
    label: '社群',
    screens: ['/community'],
    marks: 'community',
    hasDot: true,
    isOffered: (contact) =>
      Boolean(contact) &&
      !contact?.deleted &&
      !contact?.sourceDeleted &&
      contact?.canChat !== false,
    drawIcon: (color) => <CommunityMenuIcon color={color} />,
    press({ contactId, contact }) {
      setActiveCommunityRoleId(contact?.id ?? contactId);
      router.push({ pathname: '/community', params: { contactId, entry: 'chat' } });
    },
  },
];
