import { useTranslation } from 'react-i18next';
import { Keyboard, ScrollView, View } from 'react-native';
import { Selected, UnSelected } from '@/ui/icons';
import {
  DANGER_TEXT_CLASS,
  FullScreenLoading,
  goBackOrToTabs,
  Navbar,
  SettingGroup,
  ThemedInput,
  ThemedText,
} from '@/ui/kit';
import { BottomButton } from '../BottomButton';
import { RadioRow } from '../RadioRow';
import { useNudgeTextForm } from './useNudgeTextForm';

/**
 * The screen on which users choose the text after "X nudged you". The code calls this text "tap
 * suffix".
 */
export function TapSuffix() {
  const { t } = useTranslation();
  const suffix = useNudgeTextForm(goBackOrToTabs);
  const choices = [
    { value: 'auto', label: t('智能生成后缀') },
    { value: 'custom', label: t('自定义后缀') },
  ] as const;

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('设置拍一拍')} />
      <ScrollView
        className="flex-1"
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="px-4 pb-8 pt-3"
      >
        <SettingGroup title={t('角色拍一拍我的后缀')} role="radiogroup">
          {choices.map(({ value, label }) => (
            <RadioRow
              key={value}
              label={label}
              isChosen={suffix.mode === value}
              icon={suffix.mode === value ? <Selected /> : <UnSelected />}
              onPress={() => {
                Keyboard.dismiss();
                suffix.choose(value);
              }}
            />
          ))}
          {suffix.mode === 'custom' ? (
            <View className="px-4 py-1">
              <View className="flex-row items-center gap-3">
                <ThemedText className="shrink">{t('角色拍了拍我')}</ThemedText>
                <ThemedInput
                  accessibilityLabel={t('自定义后缀')}
                  placeholder={t('无')}
                  value={suffix.text}
                  onChangeText={suffix.setText}
                  className="min-w-0 flex-1"
                />
              </View>
              {suffix.isTooLong ? (
                <ThemedText type="comment" className={`pb-2 ${DANGER_TEXT_CLASS}`}>
                  {t('最多可输入 20 个文字')}
                </ThemedText>
              ) : null}
            </View>
          ) : null}
        </SettingGroup>
      </ScrollView>
      <BottomButton
        text={t('确定')}
        disabled={!suffix.canSave}
        onPress={() => void suffix.save()}
      />
      <FullScreenLoading visible={suffix.isSaving} />
    </View>
  );
}
