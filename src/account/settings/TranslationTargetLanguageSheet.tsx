import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView } from 'react-native';
import { LANGUAGE_MAP, TRANSLATE_LANGUAGES } from '@/core/i18n';
import { BottomSheetWrapper, ChoiceList, GradientButton } from '@/ui/kit';

/**
 * The languages that the user can select. Indonesian is not offered, but can be the current
 * language if the app is in Indonesian. The sheet then opens without a selection.
 */
const LANGUAGE_CHOICES = TRANSLATE_LANGUAGES.filter((code) => code !== 'ind').map((code) => ({
  value: code,
  label: LANGUAGE_MAP[code] ?? code,
}));

interface TranslationTargetLanguageSheetProps {
  current: string;
  onSave: (language: string) => void;
  onClose: () => void;
}

/** Lets the user choose the language for translations. Rendered only while it is open. */
export function TranslationTargetLanguageSheet({
  current,
  onSave,
  onClose,
}: TranslationTargetLanguageSheetProps) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState(current);
  return (
    <BottomSheetWrapper show title={t('将文字翻译为')} onClose={onClose}>
      <ScrollView className="w-full grow-0">
        <ChoiceList
          label={t('将文字翻译为')}
          choices={LANGUAGE_CHOICES}
          value={chosen}
          onChoose={setChosen}
        />
      </ScrollView>
      <GradientButton
        text={t('保存')}
        disabled={chosen === current}
        className="mt-4 w-full"
        onPress={() => onSave(chosen)}
      />
    </BottomSheetWrapper>
  );
}
