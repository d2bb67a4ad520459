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
  type TransferInChat,
} from './useAcceptOrReturnMoneyTransfer';

/**
 * Two buttons: one accepts the money that a role (an AI character) has sent, and one returns it.
 */
export function TransferDecisionButtons(received: TransferInChat) {
  const { t } = useTranslation();
  const { decisionInProgress, canDecide, decide } = useAcceptOrReturnMoneyTransfer(received);
  return (
    <View className="gap-2 px-6 pt-2">
      <GradientButton
        text={t('收款')}
        disabled={!canDecide && decisionInProgress !== 'received'}
        isBusy={decisionInProgress === 'received'}
        onPress={() => decide('received')}
      />
      <Button
        disabled={!canDecide}
        className="min-h-11 self-center px-4"
        onPress={() => decide('rejected')}
      >
        {decisionInProgress === 'rejected' ? <ThemedActivityIndicator /> : null}
        <ThemedText type="moment" className="underline">
          {t('退还')}
        </ThemedText>
      </Button>
      <BottomSafeAreaView />
    </View>
  );
}
