import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { PinIcon, TrashIcon } from '@/ui/icons';
import { PressMenu, type ScreenPoint } from '@/ui/kit';

export interface MenuPlace {
  at: ScreenPoint;
  /** The chat's row once more. */
  row: ReactNode;
  onClose: () => void;
}

interface ChatMenuProps extends MenuPlace {
  name: string;
  isPinned: boolean;
  onPin: (isPinned: boolean) => void;
  onDelete: () => void;
}

/** What can be done with a chat from the list. */
export function ChatMenu({ name, at, row, isPinned, onPin, onDelete, onClose }: ChatMenuProps) {
  const { t } = useTranslation();
  return (
    <PressMenu
      label={name}
      at={at}
      pressedCopy={row}
      onClose={onClose}
      items={[
        {
          text: t(isPinned ? '取消置顶' : '置顶'),
          icon: <PinIcon isCrossedOut={isPinned} />,
          onPress: () => onPin(!isPinned),
        },
        { text: t('删除'), icon: <TrashIcon />, isDestructive: true, onPress: onDelete },
      ]}
    />
  );
}
