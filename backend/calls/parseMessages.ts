/*
 * Turns the JSON text of a room message or of a call command into a typed value, or into
 * `undefined` if it does not fit. Both exported parsers go through `parseMessage`, so a caller
 * checks one result and needs no `try` of its own.
 */
import { z } from 'zod';
import type { CallMessageFromApp } from '@/platform/call-room/protocol';

const callMessageFromAppSchema: z.ZodType<CallMessageFromApp> = z.discriminatedUnion('type', [
  z.object({
    type: z.literal('enter'),
    sdkAppId: z.number(),
    userId: z.string(),
    userSig: z.string(),
    roomId: z.number(),
    received: z.number(),
  }),
  z.object({ type: z.literal('command'), cmdId: z.number(), message: z.string() }),
  z.object({ type: z.literal('played'), id: z.string() }),
  z.object({ type: z.literal('leave') }),
]);

/**
 * `message` is trimmed before its length is checked, so '  ' fails `min(1)` and ' hi ' arrives as
 * 'hi'.
 */
const callCommandFromAppSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal(20000), payload: z.object({ message: z.string().trim().min(1) }) }),
  z.object({ type: z.literal(20001) }),
]);

function parseMessage<T>(schema: z.ZodType<T>, text: string): T | undefined {
  try {
    return schema.parse(JSON.parse(text));
  } catch {
    return undefined;
  }
}

export const parseCallMessageFromApp = (text: string) =>
  parseMessage(callMessageFromAppSchema, text);
export const parseCallCommandFromApp = (text: string) =>
  parseMessage(callCommandFromAppSchema, text);
