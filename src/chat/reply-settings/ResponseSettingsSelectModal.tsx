import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView } from 'react-native';
import { ChoiceList, GradientButton, TabSheet, ThemedText } from '@/ui/kit';
import { useScrollWhenNeeded } from '@/ui/kit/overlay/useScrollWhenNeeded';
import { REPLY_CHOICES, type ReplyChoiceKind, type ReplyValue } from './choices';

interface SelectSheetProps {
  type: ReplyChoiceKind;
  value: ReplyValue;
  onSave: (value: ReplyValue) => void;
  onClose: () => void;
}

interface ResponseSettingsSelectModalProps extends Omit<SelectSheetProps, 'type'> {
  show: boolean;
  type?: ReplyChoiceKind;
}

/** Offers the values of one setting. What was chosen before holds until it is saved. */
export const ResponseSettingsSelectModal = ({
  show,
  type,
  ...sheet
}: ResponseSettingsSelectModalProps) =>
  show && type ? <SelectSheet key={`${type} ${sheet.value}`} type={type} {...sheet} /> : null;

function SelectSheet({ type, value, onSave, onClose }: SelectSheetProps) {
  const { t } = useTranslation();
  const scroll = useScrollWhenNeeded();
  const { title, description, options } = REPLY_CHOICES[type];
  const current = options.findIndex((option) => option.value === value);
  // By their places, since some values are neither texts nor numbers.
  const [chosen, setChosen] = useState(current);

  return (
    <TabSheet show title={t(title)} onClose={onClose}>
      {description ? (
        <ThemedText type="comment" className="mb-3 px-4 text-center text-text/70">
          {t(description)}
        </ThemedText>
      ) : null}
      <ScrollView {...scroll} className="w-full grow-0">
        <ChoiceList
          label={t(title)}
          choices={options.map(({ label }, place) => ({
            value: place,
            label: type === 'languageCode' ? label : t(label),
          }))}
          value={chosen}
          onChoose={setChosen}
        />
      </ScrollView>
      <GradientButton
        text={t('保存')}
        disabled={chosen === current}
        className="mt-4 w-full"
        onPress={() => {
          const option = options[chosen];
          if (option) onSave(option.value);
          onClose();
        }}
      />
    </TabSheet>
  );
}
