import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { BottomSheetWrapper, GradientButton, ListPlaceholder } from '@/ui/kit';
import { FadingList } from './FadingList';
import { ModelRow } from './ModelRow';
import { useModelChoice } from './useModelChoice';

interface ModelSheetProps {
  show: boolean;
  onClose: () => void;
  /**
   * The number of messages that the user pays for at once. The displayed prices are multiplied by
   * this number. 1 by default.
   */
  costMultiplier?: number;
}

/** Rounds the price to remove floating-point errors, such as 0.30000000000000004. */
const getTotalPrice = (cost: number, multiplier: number): number =>
  Number((cost * (multiplier > 0 ? multiplier : 1)).toFixed(2));

function ModelChoices({ onClose, costMultiplier = 1 }: Omit<ModelSheetProps, 'show'>) {
  const { t } = useTranslation();
  const { choices, listState, selectedKey, select, canConfirm, confirm } = useModelChoice(onClose);
  return (
    <>
      {choices.length === 0 ? (
        <View className="min-h-[240px] w-full justify-center">
          <ListPlaceholder {...listState} />
        </View>
      ) : (
        <FadingList label={t('模型选择')}>
          {choices.map((choice) => (
            <ModelRow
              key={choice.routingKey}
              choice={choice}
              price={getTotalPrice(choice.cost, costMultiplier)}
              isSelected={choice.routingKey === selectedKey}
              onSelect={select}
            />
          ))}
        </FadingList>
      )}
      <GradientButton
        text={t('确认')}
        disabled={!canConfirm}
        className="mt-4 w-full"
        onPress={() => void confirm()}
      />
    </>
  );
}

/** The sheet where the user selects the AI model that writes the replies in chats. */
export function ModelSheet({ show, ...choices }: ModelSheetProps) {
  const { t } = useTranslation();
  return (
    <BottomSheetWrapper
      show={show}
      title={t('模型选择')}
      enableContentPanningGesture={false}
      onClose={choices.onClose}
    >
      <ModelChoices {...choices} />
    </BottomSheetWrapper>
  );
}
