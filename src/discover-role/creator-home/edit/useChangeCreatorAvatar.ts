import { pickAndSaveImage } from '@/core/moderation';
import { useCreatorProfile } from '@/roles/creators';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';

/**
 * Returns a function that lets the creator choose a new avatar and saves it. The function never
 * rejects.
 */
export function useChangeCreatorAvatar(): () => Promise<void> {
  const { update } = useCreatorProfile();
  const { run } = useExclusiveTask();
  const changeAvatar = () =>
    pickAndSaveImage({
      aspect: [1, 1],
      save: (avatar) => update({ avatar }),
      successText: '切换成功',
      errorText: '更新失败，请重试',
    });
  return () => run(changeAvatar);
}
