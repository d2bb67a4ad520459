import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useProfile } from '@/core/profile';
import { contactsAtom, useAtomValue } from '@/core/state';
import { deviceInfo } from '@/platform/device';
import { useChatHistoryUpload, type ChatHistoryUploadState } from '@/store/migration';

const MIGRATION_STATUS_TITLES = {
  idle: '正在同步聊天记录',
  paused: '同步已暂停',
  completed: '同步已完成',
  running: '正在同步聊天记录',
};

/**
 * Uploads the device's chat history to the server while this component is mounted, so render it for
 * all users. Only testers see the progress.
 */
export function MigrationManager() {
  const upload = useChatHistoryUpload();
  const { profile } = useProfile();
  const isTester = profile.isBetaUser || !deviceInfo.isPhysicalDevice;
  return isTester ? <HistoryUploadProgress upload={upload} /> : null;
}

function HistoryUploadProgress({ upload }: { upload: ChatHistoryUploadState }) {
  const { t } = useTranslation();
  const contacts = useAtomValue(contactsAtom);
  const { status, currentChatId, progress } = upload;
  const { completedChats, pendingChats, currentChatProgress: current } = progress;
  const total = completedChats + pendingChats + (current ? 1 : 0);
  const name = contacts.find(({ id }) => id === currentChatId)?.name ?? '';
  const syncedAt = current?.lastSyncedAt ? new Date(current.lastSyncedAt).toLocaleString() : '';

  return (
    <View className="mx-4 mb-2 gap-1 rounded-2xl bg-surface-muted px-4 py-3">
      <View className="flex-row justify-between gap-2">
        <Text className="shrink text-[14px] font-medium text-text">
          {t(MIGRATION_STATUS_TITLES[status])}
        </Text>
        <Text className="text-[13px] text-text/70">
          {`${t('进度')}: ${completedChats}/${total}`}
        </Text>
      </View>
      {status === 'completed' ? null : (
        <>
          <Text numberOfLines={1} className="text-[12px] text-text/70">
            {`${name} : ${current?.syncedCount ?? 0}/${current?.totalCount ?? 0}`}
          </Text>
          <Text className="text-[12px] text-text/70">{`${t('上次同步时间')}: ${syncedAt}`}</Text>
        </>
      )}
    </View>
  );
}
