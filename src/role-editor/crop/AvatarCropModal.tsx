import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { isWeb } from '@/platform/device';
import { MODAL_TOAST } from '@/platform/toast';
import { COLUMN_WIDTH, OverlayModal, Toaster } from '@/ui/kit';
import { AvatarCropEditor } from './AvatarCropEditor';

interface AvatarCropModalProps {
  /** The picked picture. Without one the editor slides away. */
  uri: string | null;
  onCancel: () => void;
  /** Leaves, where a browser would refuse what follows a cancel: it asks for a press. */
  onClose: () => void;
  /** The editor has slid away; only phones of Apple tell. */
  onClosed: () => void;
  onConfirm: (uri: string) => void;
}

/** The editor of a role's face, over the whole screen. */
export function AvatarCropModal({
  uri,
  onCancel,
  onClose,
  onClosed,
  onConfirm,
}: AvatarCropModalProps) {
  const { t } = useTranslation();
  /** Stays in view while the editor slides away. */
  const [lastUri, setLastUri] = useState(uri);
  if (uri && uri !== lastUri) setLastUri(uri);

  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = uri !== null;
  });

  return (
    <OverlayModal
      visible={uri !== null}
      aria-label={t('剪裁')}
      animationType="slide"
      onRequestClose={isWeb ? onClose : onCancel}
      onDismiss={onClosed}
    >
      <View className="flex-1 bg-white dark:bg-background">
        <View className="w-full flex-1 self-center" style={{ maxWidth: COLUMN_WIDTH }}>
          {lastUri ? (
            <AvatarCropEditor
              uri={lastUri}
              onCancel={onCancel}
              onConfirm={(cropped) => {
                if (isOpen.current) onConfirm(cropped);
              }}
            />
          ) : null}
        </View>
      </View>
      <Toaster providerKey={MODAL_TOAST} />
    </OverlayModal>
  );
}
