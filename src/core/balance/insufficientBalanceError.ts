import { getServerError } from '../api';
import { toObjectOrEmpty } from '../app/json';

const INSUFFICIENT_BALANCE_ERROR_CODE = 1200;
const INSUFFICIENT_BALANCE_ERROR_NAME = 'InsufficientBalance';

const hasInsufficientBalanceCode = ({
  code,
  message,
}: {
  code?: unknown;
  message?: unknown;
}): boolean =>
  code === INSUFFICIENT_BALANCE_ERROR_CODE || message === INSUFFICIENT_BALANCE_ERROR_NAME;

/**
 * Returns an error, and all errors and response bodies that are nested in it. The server may nest
 * the error about the balance in errors with other codes.
 */
function listNestedErrors(error: unknown, found = new Set<unknown>()): Set<unknown> {
  // Stop at a circular reference.
  if (found.has(error)) return found;
  found.add(error);
  const fields = toObjectOrEmpty(error);
  const responseBody = toObjectOrEmpty(fields.response).data;
  for (const child of [fields.error, fields.data, responseBody]) listNestedErrors(child, found);
  return found;
}

function isBalanceError(error: unknown): boolean {
  const fields = toObjectOrEmpty(error);
  return (
    error === INSUFFICIENT_BALANCE_ERROR_NAME ||
    toObjectOrEmpty(fields.response).status === 402 ||
    hasInsufficientBalanceCode(fields) ||
    hasInsufficientBalanceCode(toObjectOrEmpty(fields.cause))
  );
}

/** Whether a caught value or one of its nested errors is about an insufficient balance. */
export function isInsufficientBalanceError(error: unknown): boolean {
  // Errors from `apiClient` do not always contain the response, so use `getServerError` to find it.
  const serverError = getServerError(error);
  if (serverError.status === 402 || hasInsufficientBalanceCode(serverError)) return true;
  return [...listNestedErrors(error)].some(isBalanceError);
}
