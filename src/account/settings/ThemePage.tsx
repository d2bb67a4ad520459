import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Navbar, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme, type ThemeColors } from '@/ui/theme';

const CARD_CLASS = 'w-full gap-3 rounded-[20px] bg-surface p-4';

function ThemeOption({
  theme,
  isCurrent,
  onPress,
}: {
  theme: ThemeColors;
  isCurrent: boolean;
  onPress: () => void;
}) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={t(theme.name)}
      aria-checked={isCurrent}
      onPress={onPress}
      className={cn(
        'min-h-14 flex-row items-center gap-3 rounded-2xl border px-4',
        isCurrent ? 'border-primary bg-primary/10' : 'border-text/10',
      )}
    >
      <Text className="grow text-[16px] leading-6 text-text">{t(theme.name)}</Text>
      {[theme.background, theme.primary, theme.bubbleSelf].map((color, index) => (
        <View
          key={index}
          className="h-5 w-5 rounded-full border border-text/10"
          style={{ backgroundColor: rgbToHex(color) }}
        />
      ))}
      <View
        className={cn(
          'h-5 w-5 items-center justify-center rounded-full',
          isCurrent && 'bg-primary',
        )}
      >
        {isCurrent ? (
          <Text
            allowFontScaling={false}
            className="font-bold text-white [font-size:12px] [line-height:20px]"
          >
            ✓
          </Text>
        ) : null}
      </View>
    </Pressable>
  );
}

const PreviewBubble = ({ text, isOwn = false }: { text: string; isOwn?: boolean }) => (
  <View
    className={cn(
      'max-w-[80%] rounded-2xl px-3.5 py-2.5',
      isOwn ? 'self-end bg-bubble-self' : 'self-start bg-bubble-other',
    )}
  >
    <Text className={cn('text-[15px] leading-[22px]', isOwn ? 'text-white' : 'text-text')}>
      {text}
    </Text>
  </View>
);

/** The screen on which users choose a colour theme. The choice takes effect immediately. */
export function ThemePage() {
  const { t } = useTranslation();
  const { currentTheme, setTheme, themes, themeEntries } = useTheme();

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('皮肤主题设置')} />
      <ScrollView contentContainerClassName="gap-3 px-4 pb-8 pt-3">
        <View className={CARD_CLASS}>
          <ThemedText className="font-medium">
            {t('当前主题：{{name}}', { name: t(themes[currentTheme].name) })}
          </ThemedText>
          <ThemedText type="comment" className="text-text/70">
            {t('选择你喜欢的皮肤主题，气泡颜色和强调色会相应改变')}
          </ThemedText>
        </View>
        <View role="radiogroup" aria-label={t('选择主题')} className={CARD_CLASS}>
          <ThemedText role="heading" className="font-medium">
            {t('选择主题')}
          </ThemedText>
          {themeEntries.map(([name, theme]) => (
            <ThemeOption
              key={name}
              theme={theme}
              isCurrent={name === currentTheme}
              onPress={() => setTheme(name)}
            />
          ))}
        </View>
        <View className={CARD_CLASS}>
          <ThemedText role="heading" className="font-medium">
            {t('消息气泡预览')}
          </ThemedText>
          <View className="gap-3 rounded-2xl bg-background p-3">
            <PreviewBubble text={t('你好！这是对方的消息气泡')} />
            <PreviewBubble isOwn text={t('这是我的消息气泡')} />
            <PreviewBubble text={t('主题切换后，气泡颜色会相应改变')} />
          </View>
        </View>
      </ScrollView>
    </View>
  );
}
