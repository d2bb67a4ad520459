import { z } from 'zod';
import type { Context } from '../context';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { findTemplate, listTemplates } from './templates';

const templateListSchema = z.object({
  page: z.coerce.number().int().min(1).max(10_000).default(1),
  pageSize: z.coerce.number().int().min(1).max(100).default(100),
  // The app sends "ind" instead of "id" for Indonesian.
  language: z
    .string()
    .default('en')
    .transform((code) => (code === 'ind' ? 'id' : code)),
});

/** Routes for templates (ready-made roles), in the language that the request names. */
export const createTemplateRoutes = (context: Context): Route[] => [
  userRoute('GET', '/v2/data-proxy/datasets/role_templates/items', ({ fields, origin }) =>
    listTemplates(context, origin, fields(templateListSchema)),
  ),
  userRoute('GET', '/v2/data-proxy/datasets/role_templates/items/:id', ({ params, origin }) => ({
    data: findTemplate(context, origin, params.id ?? ''),
  })),
];
