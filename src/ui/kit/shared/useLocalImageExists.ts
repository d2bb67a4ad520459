import { useEffect, useState } from 'react';
import { checkLocalImage } from '@/core/media';

/** Checks that run now. Avatars of the same picture share one. */
const running = new Map<string, Promise<boolean>>();

function checkOnce(reference: string): Promise<boolean> {
  const known = running.get(reference);
  if (known) return known;
  const check = checkLocalImage(reference).finally(() => running.delete(reference));
  running.set(reference, check);
  return check;
}

/** Whether the file of a stored picture is there; undefined until that is known. */
export function useLocalImageExists(reference: string): boolean | undefined {
  const [answer, setAnswer] = useState<{ reference: string; exists: boolean }>();

  useEffect(() => {
    let isCurrent = true;
    void checkOnce(reference).then((exists) => {
      if (isCurrent) setAnswer({ reference, exists });
    });
    return () => {
      isCurrent = false;
    };
  }, [reference]);

  return answer?.reference === reference ? answer.exists : undefined;
}
