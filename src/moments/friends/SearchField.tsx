import { useTranslation } from 'react-i18next';
import { TextInput, View } from 'react-native';
import { MomentGlyph, TopicModalCloseIcon } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';

interface SearchFieldProps {
  value: string;
  onChange: (text: string) => void;
}

export function SearchField({ value, onChange }: SearchFieldProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const mutedColor = rgbToHex(colors.textMuted);
  return (
    <View className="mx-4 mb-3 h-11 flex-row items-center rounded-full bg-surface pl-3.5">
      <MomentGlyph name="search" size={20} color={mutedColor} />
      <TextInput
        value={value}
        placeholder={t('搜索好友')}
        placeholderTextColor={mutedColor}
        accessibilityLabel={t('搜索好友')}
        className="ml-2 h-full min-w-0 flex-1 text-[16px] text-text outline-none"
        onChangeText={onChange}
      />
      {value ? (
        <Button
          accessibilityLabel={t('清空')}
          className="h-11 w-11 rounded-full"
          onPress={() => onChange('')}
        >
          <TopicModalCloseIcon width={20} height={20} color={mutedColor} />
        </Button>
      ) : null}
    </View>
  );
}
