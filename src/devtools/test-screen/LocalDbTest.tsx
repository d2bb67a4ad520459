import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { logger } from '@/core/diagnostics';
import { onMessageDatabaseReady } from '@/core/events';
import { toast } from '@/platform/toast';
import { resetDatabase_INTERNAL, resetMigration, resetMigrationFlag } from '@/store';
import { ActionButton } from '../parts/ActionButton';
import { CollapsibleTestSection } from '../parts/CollapsibleTestSection';
import { confirm } from '../parts/confirm';
import { restartApp } from '../parts/restartApp';
import { ValueTile } from '../parts/ValueTile';
import {
  countStoredMessagesAndChats,
  type StoredMessageAndChatCounts,
} from './countStoredMessagesAndChats';

function resetMigrationState(): void {
  resetMigration();
  toast('遷移狀態已重置');
}

async function resetDatabaseAndRestart(): Promise<void> {
  const isReset = await resetDatabase_INTERNAL();
  if (!isReset) throw new Error('The old database could not be deleted');
  // Clear the flag, so that the next start copies the chats of earlier app versions into the new
  // database.
  resetMigrationFlag();
  toast('資料庫已重置');
  await restartApp('The message database was reset');
}

/**
 * The part of the test screen that shows the number of stored messages, and can reset the message
 * database.
 */
export function LocalDbTest() {
  const [counts, setCounts] = useState<StoredMessageAndChatCounts>();
  const [isResetting, setIsResetting] = useState(false);
  const read = () => countStoredMessagesAndChats().then(setCounts);
  useEffect(() => {
    void read();
    // The first read finds nothing if the database is not ready yet, so read again when it is.
    return onMessageDatabaseReady(() => void read());
  }, []);

  const reset = async (title: string, message: string, task: () => Promise<void> | void) => {
    const isConfirmed = await confirm({
      title,
      message,
      confirmText: '確定重置',
      isDestructive: true,
    });
    if (!isConfirmed) return;
    setIsResetting(true);
    try {
      await task();
    } catch (error) {
      logger.error('[Devtools] Reset failed:', error);
      toast.error('重置失敗');
    } finally {
      setIsResetting(false);
    }
  };

  const state = counts?.isReady ? '已初始化 ✅' : '未初始化 ❌';
  return (
    <CollapsibleTestSection
      title="本機資料庫除錯"
      summary={counts ? `${state} · 訊息數 ${counts.messages} · 待同步 ${counts.pending}` : '-'}
    >
      {counts ? (
        <View className="flex-row flex-wrap gap-2">
          <ValueTile isCompact label="狀態" value={state} />
          <ValueTile isCompact label="訊息數" value={counts.messages} />
          <ValueTile isCompact label="聊天數" value={counts.chats} />
          <ValueTile isCompact label="待同步" value={counts.pending} />
        </View>
      ) : null}
      <View className="flex-row flex-wrap gap-2">
        <ActionButton
          label="重新整理狀態"
          variant="primary"
          disabled={isResetting}
          onPress={() => void read()}
        />
        <ActionButton
          label="重置遷移狀態"
          variant="warning"
          disabled={isResetting}
          onPress={() =>
            void reset(
              '重置遷移狀態',
              '確定要重置遷移狀態嗎？這將清除所有遷移狀態資料。',
              resetMigrationState,
            )
          }
        />
        <ActionButton
          label="重置資料庫"
          variant="danger"
          disabled={isResetting}
          onPress={() =>
            void reset(
              '重置資料庫',
              '確定要刪除並重置整個本機資料庫嗎？這將清除所有本機訊息資料。',
              resetDatabaseAndRestart,
            )
          }
        />
      </View>
    </CollapsibleTestSection>
  );
}
