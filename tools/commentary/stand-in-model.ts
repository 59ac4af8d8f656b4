import type { CasterLlmRequest } from '#app/caster/language-model/caster-request';
import type { CasterTurn } from '#battle/services/local-ai-client';

/**
 * Each line starts with a different character, because the desk drops lines that begin like an earlier one.
 */
const FIRST_MARK = 0x4e00;

/** Replaces the local AI service. Its lines only say what they are about, to show when they are spoken. */
export function installStandInModel(): void {
  let count = 0;
  globalThis.fetch = async (path, init) => {
    if (String(path).endsWith('caster-llm')) {
      const turns = write(JSON.parse(String(init?.body)), ++count);
      return Response.json({ turns, model: 'stand-in' });
    }
    return Response.json({ ok: true, model: 'stand-in' });
  };
}

function write(request: CasterLlmRequest, count: number): CasterTurn[] {
  const { broadcastMode, cameraHeroes, zone, eventDetail, score, maxTurns } = request;
  const turns: CasterTurn[] =
    broadcastMode === 'burst_combat'
      ? [
          { caster: 'lingxi', emotion: 'tension', text: `看${zone}，要出事了` },
          { caster: 'xuanxiao', emotion: 'climax', text: eventDetail },
          { caster: 'moyuan', emotion: 'calm', text: `比分来到${score}` },
        ]
      : [
          { caster: 'moyuan', emotion: 'calm', text: `说说${eventDetail}` },
          { caster: 'lingxi', emotion: 'calm', text: `还有${cameraHeroes[1]?.hero ?? '对面'}` },
        ];
  return turns.slice(0, maxTurns).map((turn, index) => {
    const mark = String.fromCharCode(FIRST_MARK + 4 * count + index);
    return { ...turn, text: `[${mark}] ${turn.text}` };
  });
}
