import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import {
  BottomSafeAreaView,
  Button,
  GradientButton,
  ThemedActivityIndicator,
  ThemedText,
} from '@/ui/kit';
import { useAnswerTransfer, type ReceivedTransfer } from './useAnswerTransfer';

/** Two buttons: one accepts a role's transfer, and one returns it. */
export function TransferAnswerButtons(received: ReceivedTransfer) {
  const { t } = useTranslation();
  const { chosenAnswer, isBusy, handleResponse } = useAnswerTransfer(received);
  return (
    <View className="gap-2 px-6 pt-2">
      <GradientButton
        text={t('收款')}
        disabled={isBusy && chosenAnswer !== 'received'}
        isBusy={chosenAnswer === 'received'}
        onPress={() => void handleResponse('received')}
      />
      <Button
        disabled={isBusy}
        className="min-h-11 self-center px-4"
        onPress={() => void handleResponse('rejected')}
      >
        {chosenAnswer === 'rejected' ? <ThemedActivityIndicator /> : null}
        <ThemedText type="moment" className="underline">
          {t('退还')}
        </ThemedText>
      </Button>
      <BottomSafeAreaView />
    </View>
  );
}
