import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { cn } from '@/core/app';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import {
  Avatar,
  Navbar,
  PageTopGradient,
  RoleNotFound,
  ThemedText,
  useKeyboardPadding,
} from '@/ui/kit';
import { AmountField } from './AmountField';
import { toValidAmount } from './toValidAmount';
import { TransferHelpButton, TransferHelpTip, useTransferHelpVisibility } from './TransferHelpTip';
import { NoteField } from './NoteField';
import { TransferKeyboard } from './TransferKeyboard';
import { useScreenHeight } from './useScreenHeight';
import { useSendTransfer } from './useSendTransfer';
import { useTransferFieldFocus } from './useTransferFieldFocus';

/** On screens below this height, in points, the number keys are beside the amount, not below it. */
const SHORT_SCREEN_HEIGHT = 480;

function TransferRecipient({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  return (
    <View className="mb-2 flex-row items-center justify-between gap-4 px-2">
      <View className="shrink">
        <ThemedText type="moment" className="text-text/70">
          {t('转账给')}
        </ThemedText>
        <ThemedText type="2xl" role="heading" numberOfLines={1} className="font-bold">
          {contact.name || t('对方')}
        </ThemedText>
      </View>
      <View className="rounded-full bg-surface p-[3px]">
        <Avatar uri={contact.avatar} size={50} name={contact.name} />
      </View>
    </View>
  );
}

/**
 * Lets the user send money to a role (an AI character). The money is not real: it exists only in
 * the story of the chat.
 */
export function Transfer() {
  const { contactId = '' } = useRouteParams<{ contactId: string }>();
  const { contact } = useContact(contactId);
  return (
    <View className="flex-1 bg-background">
      {contact ? <TransferForm key={contactId} contact={contact} /> : <RoleNotFound />}
    </View>
  );
}

function TransferForm({ contact }: { contact: Contact }) {
  const [amount, setAmount] = useState('');
  const [note, setNote] = useState('');
  const { hasKeypad, amountField, noteField } = useTransferFieldFocus();
  const { isSending, handleSend } = useSendTransfer({ contactId: contact.id, amount, note });
  const tip = useTransferHelpVisibility();
  const areKeysBeside = useScreenHeight() < SHORT_SCREEN_HEIGHT;
  // While the screen shows its own number keys, the phone's keyboard is closed or closing, and needs
  // no padding.
  const keyboardPadding = useKeyboardPadding(hasKeypad ? Infinity : 0);
  const handleAmountChange = (text: string) => setAmount(toValidAmount(text));

  return (
    <Animated.View className="flex-1" style={keyboardPadding}>
      <PageTopGradient />
      <Navbar
        transparent
        right={<TransferHelpButton isShown={tip.isShown} onPress={tip.toggle} />}
      />
      <View className={cn('flex-1', areKeysBeside && 'flex-row')}>
        <ScrollView
          className="flex-1"
          keyboardShouldPersistTaps="handled"
          contentContainerClassName="gap-3 px-4 pb-6 pt-2"
        >
          <TransferRecipient contact={contact} />
          <AmountField value={amount} onChangeText={handleAmountChange} {...amountField} />
          <NoteField value={note} onChangeText={setNote} {...noteField} />
        </ScrollView>
        {hasKeypad ? (
          <TransferKeyboard
            isBesideAmount={areKeysBeside}
            isBusy={isSending}
            onKeyPress={(character) => setAmount((typed) => toValidAmount(typed + character))}
            onDelete={() => setAmount((typed) => toValidAmount(typed.slice(0, -1)))}
            onTransfer={handleSend}
          />
        ) : null}
      </View>
      {tip.isShown ? <TransferHelpTip onClose={tip.close} /> : null}
    </Animated.View>
  );
}
