import type { Hono } from 'hono';
import { API_BASE_PATH } from '#shared/account-api/operation';
import { refuse } from '../frame/refusal';

/** Paths of the language model, speech synthesis, its log and video conversion. */
const AI_SERVICE_PATHS = ['/caster-llm', '/ai-coach', '/caster-tts', '/caster-log', '/export-master'];

/** Reports that these services do not exist, so that the client uses its alternatives. */
export function routeAbsentServices(app: Hono): void {
  app.get(`${API_BASE_PATH}/local-ai-health`, (context) =>
    context.json({ ok: false, reason: 'not_installed' }),
  );
  const paths = AI_SERVICE_PATHS.flatMap((path) => [API_BASE_PATH + path, `/api${path}`]);
  app.on('POST', paths, () => refuse('SERVICE_UNAVAILABLE'));
}
