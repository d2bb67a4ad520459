import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { PinIcon, TrashIcon } from '@/ui/icons';
import { ContextMenu, type PressPoint } from '@/ui/kit';

/** The props that `ContactMenu` and `GroupMenu` receive and pass on to `ChatMenu`. */
export interface SharedChatMenuProps {
  at: PressPoint;
  /** A copy of the pressed row, drawn above the dimmed screen. */
  row: ReactNode;
  onClose: () => void;
}

interface ChatMenuProps extends SharedChatMenuProps {
  name: string;
  isPinned: boolean;
  onPin: (isPinned: boolean) => void;
  onDelete: () => void;
}

/** The menu that opens after a long press on a chat, with buttons to pin and delete the chat. */
export function ChatMenu({ name, at, row, isPinned, onPin, onDelete, onClose }: ChatMenuProps) {
  const { t } = useTranslation();
  return (
    <ContextMenu
      label={name}
      at={at}
      pressedViewCopy={row}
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
