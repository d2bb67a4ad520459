import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/kit';

const ENABLED_CLASS = 'text-[#6E6E6E] dark:text-[#BEBEBE]';
const DISABLED_CLASS = 'text-[#9D9D9D] dark:text-[#6E6E6E]';

interface SheetHeaderProps {
  title: string;
  canSave: boolean;
  isSaving: boolean;
  onCancel: () => void;
  onSave: () => void;
}

export function SheetHeader({ title, canSave, isSaving, onCancel, onSave }: SheetHeaderProps) {
  const { t } = useTranslation();
  return (
    <View className="w-full flex-row items-center justify-between gap-2 pb-3">
      <Button
        text={t('取消')}
        disabled={isSaving}
        className="min-h-11 min-w-14 justify-start"
        textClassName={`text-[16px] leading-6 ${isSaving ? DISABLED_CLASS : ENABLED_CLASS}`}
        onPress={onCancel}
      />
      <Text
        role="heading"
        numberOfLines={1}
        className="shrink text-center text-[17px] font-semibold leading-6 text-text"
      >
        {title}
      </Text>
      <Button
        text={t('保存')}
        disabled={!canSave}
        className="min-h-11 min-w-14 justify-end"
        textClassName={`text-[16px] leading-6 ${canSave ? ENABLED_CLASS : DISABLED_CLASS}`}
        onPress={onSave}
      />
    </View>
  );
}
