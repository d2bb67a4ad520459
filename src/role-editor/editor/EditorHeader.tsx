import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import type { RoleEditorMode } from '@/roles/contacts';
import { ProCreateIcon, Switch } from '@/ui/icons';
import { Button, Navbar, PINK_TEXT_COLORS, ThemedText, useAppWidth } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

/**
 * If the window is narrower than this, in points, the button that switches the mode shows only an
 * icon.
 */
const MIN_WIDTH_FOR_LABEL = 380;

interface EditorHeaderProps {
  /**
   * Missing while the editor loads, and while the user edits an existing role, because its mode
   * cannot change.
   */
  mode?: RoleEditorMode;
  title?: string;
  onSwitchMode?: () => void;
}

function ModeTitle({ mode }: { mode: RoleEditorMode }) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const isPro = mode === 'professional';
  return (
    <View className="flex-row items-center gap-1.5">
      {isPro ? (
        <ProCreateIcon size={22} color={FIGMA_COLOR_TOKENS[colorScheme].linePrimary} />
      ) : null}
      <ThemedText role="heading" numberOfLines={1} className="shrink text-[17px] font-semibold">
        {isPro ? t('专业创作') : t('基础创作')}
      </ThemedText>
    </View>
  );
}

/**
 * A button that switches between the two modes. Its label is the name of the mode that is not
 * selected.
 */
function ModeSwitch({ mode, onPress }: { mode: RoleEditorMode; onPress: () => void }) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const isWide = useAppWidth() >= MIN_WIDTH_FOR_LABEL;
  const label = mode === 'professional' ? t('个人') : t('创作者');
  const color = PINK_TEXT_COLORS[colorScheme];
  return (
    <Button
      accessibilityLabel={label}
      hitSlop={6}
      className={cn(
        'touch-target min-h-8 overflow-visible rounded-full bg-surface',
        isWide ? 'px-3' : 'w-10',
      )}
      onPress={onPress}
    >
      <Switch size={15} color={color} />
      {isWide ? (
        <ThemedText
          type="comment"
          color={color}
          numberOfLines={1}
          // Hides the label if a larger text size in the browser leaves too little space.
          className="font-medium web:[@media(max-width:23.7em)]:hidden"
        >
          {label}
        </ThemedText>
      ) : null}
    </Button>
  );
}

export const EditorHeader = memo(function EditorHeader({
  mode,
  title,
  onSwitchMode,
}: EditorHeaderProps) {
  return (
    <Navbar
      transparent
      title={mode ? <ModeTitle mode={mode} /> : title}
      right={mode && onSwitchMode ? <ModeSwitch mode={mode} onPress={onSwitchMode} /> : null}
    />
  );
});
