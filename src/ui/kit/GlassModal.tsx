import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { TopicModalCloseIcon } from '../icons/composer/topicIcons';
import { rgbToHex } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Button } from './Button';
import { GlassWrapper } from './GlassWrapper';
import { DimmedLayer } from './overlay/DimmedLayer';
import { OverlayModal } from './overlay/OverlayModal';

interface GlassModalProps {
  visible: boolean;
  'aria-label'?: string;
  onBackdropPress?: () => void;
  onClose?: () => void;
  showCloseButton?: boolean;
  children?: ReactNode;
}

/** A translucent card in the middle of the dimmed screen. */
export function GlassModal({
  visible,
  'aria-label': label,
  onBackdropPress,
  onClose,
  showCloseButton = true,
  children,
}: GlassModalProps) {
  const { colors } = useTheme();
  const { t } = useTranslation();
  return (
    <OverlayModal visible={visible} aria-label={label} onRequestClose={onClose ?? onBackdropPress}>
      <DimmedLayer
        backdropClassName="bg-black/30"
        onPressBackdrop={onBackdropPress}
        className="px-8"
      >
        <GlassWrapper
          isInteractive
          className="my-4 w-full max-w-[536px] shrink overflow-hidden rounded-[28px] px-5 py-[30px]"
        >
          {children}
          {showCloseButton && onClose ? (
            <Button
              accessibilityLabel={t('关闭')}
              className="absolute right-0.5 top-0.5 z-10 h-11 w-11 rounded-full"
              onPress={onClose}
            >
              <TopicModalCloseIcon width={24} height={24} color={rgbToHex(colors.textMuted)} />
            </Button>
          ) : null}
        </GlassWrapper>
      </DimmedLayer>
    </OverlayModal>
  );
}
