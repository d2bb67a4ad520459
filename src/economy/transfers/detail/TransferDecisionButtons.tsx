import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import {
  BottomSafeAreaView,
  Button,
  GradientButton,
  ThemedActivityIndicator,
  ThemedText,
} from '@/ui/kit';
import {
  useAcceptOrReturnMoneyTransfer,
  type ReceivedTransfer,
} from './useAcceptOrReturnMoneyTransfer';

/**
 * Two buttons: one accepts the money that a role (an AI character) has sent, and one returns it.
 */
export function TransferDecisionButtons(received: ReceivedTransfer) {
  const { t } = useTranslation();
  const { chosenDecision, isBusy, handleResponse } = useAcceptOrReturnMoneyTransfer(received);
  return (
    <View className="gap-2 px-6 pt-2">
      <GradientButton
        text={t('收款')}
        disabled={isBusy && chosenDecision !== 'received'}
        isBusy={chosenDecision === 'received'}
        onPress={() => handleResponse('received')}
      />
      <Button
        disabled={isBusy}
        className="min-h-11 self-center px-4"
        onPress={() => handleResponse('rejected')}
      >
        {chosenDecision === 'rejected' ? <ThemedActivityIndicator /> : null}
        <ThemedText type="moment" className="underline">
          {t('退还')}
        </ThemedText>
      </Button>
      <BottomSafeAreaView />
    </View>
  );
}
