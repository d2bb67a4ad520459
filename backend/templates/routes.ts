import { z } from 'zod';
import type { BackendContext } from '../context';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { findRoleTemplate, listRoleTemplates } from './templates';

const roleTemplateListQuerySchema = z.object({
  page: z.coerce.number().int().min(1).max(10_000).default(1),
  pageSize: z.coerce.number().int().min(1).max(100).default(100),
  // The app sends "ind" instead of "id" for Indonesian.
  language: z
    .string()
    .default('en')
    .transform((code) => (code === 'ind' ? 'id' : code)),
});

/** Routes for templates (ready-made roles), in the language that the request names. */
export const createRoleTemplateRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute(
    'GET',
    '/v2/data-proxy/datasets/role_templates/items',
    ({ fields, origin }) => listRoleTemplates(context, origin, fields(roleTemplateListQuerySchema)),
  ),
  createAuthenticatedRoute(
    'GET',
    '/v2/data-proxy/datasets/role_templates/items/:id',
    ({ params, origin }) => ({
      data: findRoleTemplate(context, origin, params.id ?? ''),
    }),
  ),
];
