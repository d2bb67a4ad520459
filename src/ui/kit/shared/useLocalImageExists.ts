import { useEffect, useState } from 'react';
import { checkLocalImage } from '@/core/media';

/** File checks that are in progress, by file. Images with the same file share a check. */
const fileExistenceChecks = new Map<string, Promise<boolean>>();

function checkFileExists(reference: string): Promise<boolean> {
  const existingCheck = fileExistenceChecks.get(reference);
  if (existingCheck) return existingCheck;
  const check = checkLocalImage(reference).finally(() => fileExistenceChecks.delete(reference));
  fileExistenceChecks.set(reference, check);
  return check;
}

/** Whether the file of a stored image exists, or undefined while this is being checked. */
export function useLocalImageExists(reference: string): boolean | undefined {
  const [result, setResult] = useState<{ reference: string; exists: boolean }>();

  useEffect(() => {
    let isCurrent = true;
    void checkFileExists(reference).then((exists) => {
      if (isCurrent) setResult({ reference, exists });
    });
    return () => {
      isCurrent = false;
    };
  }, [reference]);

  return result?.reference === reference ? result.exists : undefined;
}
