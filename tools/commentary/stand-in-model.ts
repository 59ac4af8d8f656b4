import type { CasterLlmRequest } from '#app/caster/language-model/caster-request';
import type { CasterTurn } from '#battle/services/local-ai-client';

/** Every line begins with a character of its own: the desk drops whatever sounds like an earlier line. */
const FIRST_MARK = 0x4e00;

/** Takes the place of the local AI service. Its lines only show when they air, and of what. */
export function seatStandInModel(): void {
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
