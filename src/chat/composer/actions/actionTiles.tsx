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
   * The red dot that marks the tile as a new feature. Pressing the tile removes the dot for good.
   */
  redDot?: FeatureWithRedDot;
  /** Whether to show the red dot, both on the tile and on the button that opens the menu. */
  showsRedDot?: boolean;
  /** Whether the tile is shown for this role. Without this function, the tile is always shown. */
  isAvailable?: (contact?: Contact) => boolean;
  renderIcon: (color: string, tileColor: string) => ReactNode;
  onPress: (context: ActionMenuItemPressDetails) => void;
}

const IMAGE_MENU_ITEM_NAME = 'image_upload';

const ACTION_MENU_ITEMS: readonly ActionMenuItem[] = [
  {
    name: 'voice_call',
    label: '语音通话',
    screens: ['/trtc/call', '/chat/voice'],
    renderIcon: (color) => <VoiceCallSvg color={color} />,
    onPress: ({ contactId, contact }) => void startCallIfMicrophoneAllowed(contactId, contact),
  },
  {
    name: IMAGE_MENU_ITEM_NAME,
    label: '图片',
    screens: [],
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
    redDot: 'gift_shop',
    renderIcon: (color) => <ChatBarGiftShopIcon color={color} />,
    onPress: ({ contactId }) => router.push({ pathname: '/gift-shop', params: { contactId } }),
  },
  {
    name: 'community',
    label: '社群',
    screens: ['/community'],
    redDot: 'community',
    showsRedDot: true,
    isAvailable: (contact) =>
      contact !== undefined &&
      !contact.deleted &&
      !contact.sourceDeleted &&
      contact.canChat !== false,
    renderIcon: (color) => <CommunityMenuIcon color={color} />,
    onPress({ contactId, contact }) {
      setActiveCommunityRoleId(contact?.id ?? contactId);
      router.push({ pathname: '/community', params: { contactId, entry: 'chat' } });
    },
  },
];

/** Returns the entries of the action menu that are available in a chat with a role. */
export function useActionMenuItems(contactId: string, canSendImages: boolean): ActionMenuItem[] {
  const { contact } = useContact(contactId);
  const hasScreen = useCheckRouteExists();
  return ACTION_MENU_ITEMS.filter(({ name, screens, isAvailable }) => {
    if (name === IMAGE_MENU_ITEM_NAME && !canSendImages) return false;
    return screens.every(hasScreen) && (isAvailable?.(contact) ?? true);
  });
}
