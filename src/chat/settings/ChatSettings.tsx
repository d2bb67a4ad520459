import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { openFeedbackPage } from '@/core/feedback';
import { useRouteParams } from '@/core/routes';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { useContact } from '@/roles/contacts';
import { BottomSafeAreaView, ConfirmDialog, Navbar, RoleNotFound } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { ReportReasonSheet, type ReportReasonId } from '../report/ReportReasonSheet';
import { PersonaRejectedByModerationModal } from './PersonaRejectedByModerationModal';
import { BlockConfirmModal } from './blacklist/BlockConfirmModal';
import { useRoleBlocking } from './blacklist/useRoleBlocking';
import { RoleCardWithProfileLink } from './card/RoleCardWithProfileLink';
import { useClearHistoryDialog } from './clear/useClearHistoryDialog';
import { ClearAndReportRows } from './rows/ClearAndReportRows';
import { AppearanceRows } from './rows/AppearanceRows';
import { ChatBehaviorRows } from './rows/ChatBehaviorRows';
import { RoleProfileRows } from './rows/RoleProfileRows';
import { SettingsCard } from './rows/SettingsCard';
import { SettingsBackgroundImage } from './SettingsBackgroundImage';
import { setChatPinned } from './setChatPinned';

type ChatSettingsParams = {
  id: string;
  /**
   * Set to any non-empty text if moderation has refused the role's persona. The screen then
   * suggests improving the persona.
   */
  needOptimize?: string;
};

/** The settings screen for a chat with a single role. */
export function ChatSettings() {
  const { id = '', needOptimize } = useRouteParams<ChatSettingsParams>();
  const { contact } = useContact(id);
  const { chatBackground } = useTheme().colors;
  return (
    <View className="flex-1" style={{ backgroundColor: rgbToHex(chatBackground) }}>
      {contact ? (
        <ChatSettingsContent key={id} contact={contact} isPersonaRefused={Boolean(needOptimize)} />
      ) : (
        <RoleNotFound />
      )}
    </View>
  );
}

interface ChatSettingsContentProps {
  contact: Contact;
  isPersonaRefused: boolean;
}

function ChatSettingsContent({ contact, isPersonaRefused }: ChatSettingsContentProps) {
  const { t } = useTranslation();
  const blacklist = useRoleBlocking(contact);
  const clearHistoryDialog = useClearHistoryDialog(contact);
  const [isReporting, setIsReporting] = useState(false);
  const { background } = contact;
  const cardProps = { hasBackgroundImage: Boolean(background) };

  const report = (reason: ReportReasonId) => {
    void openFeedbackPage({ tag: reason });
    setIsReporting(false);
  };

  return (
    <>
      {background ? <SettingsBackgroundImage background={background} /> : null}
      <Navbar transparent transparentAtAndroid title={t('聊天设置')} />
      <ScrollView contentContainerClassName="gap-5 px-4 pb-8 pt-2">
        <RoleCardWithProfileLink contact={contact} />
        <SettingsCard {...cardProps}>
          <RoleProfileRows contact={contact} />
        </SettingsCard>
        <SettingsCard {...cardProps}>
          <AppearanceRows
            contact={contact}
            onBackgroundChange={(address) => updateRole(contact.id, { background: address })}
          />
        </SettingsCard>
        <SettingsCard {...cardProps}>
          <ChatBehaviorRows
            contact={contact}
            onTogglePin={(isOn) => void setChatPinned(contact, isOn)}
            onToggleBlock={blacklist.toggle}
          />
        </SettingsCard>
        <SettingsCard {...cardProps}>
          <ClearAndReportRows
            contact={contact}
            onClear={clearHistoryDialog.open}
            onReport={() => setIsReporting(true)}
          />
        </SettingsCard>
        <BottomSafeAreaView />
      </ScrollView>

      <ConfirmDialog
        show={clearHistoryDialog.isOpen}
        title={t('清空聊天记录')}
        message={t('确定清空聊天记录吗？')}
        isDestructive
        isBusy={clearHistoryDialog.isClearing}
        onConfirm={() => void clearHistoryDialog.clear()}
        onClose={clearHistoryDialog.close}
      />
      {isPersonaRefused ? <PersonaRejectedByModerationModal contactId={contact.id} /> : null}
      <BlockConfirmModal
        visible={blacklist.isConfirming}
        contactName={contact.name}
        onConfirm={blacklist.block}
        onClose={blacklist.cancel}
      />
      {isReporting ? (
        <ReportReasonSheet onConfirm={report} onClose={() => setIsReporting(false)} />
      ) : null}
    </>
  );
}
