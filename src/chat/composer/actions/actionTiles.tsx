import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { setActiveCommunityRoleId } from '@/core/state';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import {
  ChatBarGiftShopIcon,
  CommunityMenuIcon,
  Picture,
  TransferSvg,
  VoiceCallSvg,
} from '@/ui/icons';
import type { FeatureWithRedDot } from '@/ui/kit/shared/RedDot';
import { chooseImage } from './chooseImage';
import { startCallIfMicrophoneAllowed } from './startCallIfMicrophoneAllowed';
import { useCheckRouteExists } from './useCheckRouteExists';

interface ActionMenuItemPressDetails {
  contactId: string;
  contact?: Contact;
  onImageSelected: (uri: string) => void;
}

export interface ActionMenuItem {
  /** The name of the tile in analytics. */
  name: string;
  /** The translation key of the text below the icon. */
  label: string;
  /**
   * The paths of the screens that the tile opens. The tile is hidden unless `src/app` contains all
   * of these routes.
   */
  screens: string[];
  /**
   * Marks the tile and the button of the menu with a red dot until the user has pressed the tile.
   */
  redDot?: FeatureWithRedDot;
  /** The feature to mark as read after a press. Unlike `redDot`, shows no dot on the tile. */
  formerRedDot?: FeatureWithRedDot;
  /** Whether the tile is shown in this chat. Without this function, the tile is always shown. */
  isAvailable?: (chat: { contact?: Contact; canSendImages: boolean }) => boolean;
  renderIcon: (color: string, tileColor: string) => ReactNode;
  onPress: (context: ActionMenuItemPressDetails) => void;
}

const ACTION_MENU_ITEMS: readonly ActionMenuItem[] = [
  {
    name: 'voice_call',
    label: '语音通话',
    screens: ['/trtc/call', '/chat/voice'],
    renderIcon: (color) => <VoiceCallSvg color={color} />,
    onPress: ({ contactId, contact }) => void startCallIfMicrophoneAllowed(contactId, contact),
  },
  {
    name: 'image_upload',
    label: '图片',
    screens: [],
    isAvailable: ({ canSendImages }) => canSendImages,
    renderIcon: (color) => <Picture color={color} />,
    async onPress({ contactId, onImageSelected }) {
      const uri = await chooseImage(contactId);
      if (uri) onImageSelected(uri);
    },
  },
  {
    name: 'transfer',
    label: '转账',
    screens: ['/transfer'],
    renderIcon: (color, tileColor) => <TransferSvg color={color} innerColor={tileColor} />,
    onPress: ({ contactId }) => router.push({ pathname: '/transfer', params: { contactId } }),
  },
  {
    name: 'gift',
    label: '礼物商店',
    screens: ['/gift-shop'],
    formerRedDot: 'gift_shop',
    renderIcon: (color) => <ChatBarGiftShopIcon color={color} />,
    onPress: ({ contactId }) => router.push({ pathname: '/gift-shop', params: { contactId } }),
  },
  {
    name: 'community',
    label: '社群',
    screens: ['/community'],
    redDot: 'community',
    isAvailable: ({ contact }) =>
      contact !== undefined &&
      !contact.deleted &&
      !contact.sourceDeleted &&
      contact.canChat !== false,
    renderIcon: (color) => <CommunityMenuIcon color={color} />,
    onPress({ contactId, contact }) {
      // Select the role now, because the community screen selects it only after the first frame.
      setActiveCommunityRoleId(contact?.id ?? contactId);
      router.push({ pathname: '/community', params: { contactId, entry: 'chat' } });
    },
  },
];

/** Returns the entries of the action menu that are available in a chat with a role. */
export function useActionMenuItems(contactId: string, canSendImages: boolean): ActionMenuItem[] {
  const { contact } = useContact(contactId);
  const hasScreen = useCheckRouteExists();
  return ACTION_MENU_ITEMS.filter(
    ({ screens, isAvailable }) =>
      screens.every(hasScreen) && (isAvailable?.({ contact, canSendImages }) ?? true),
  );
}
