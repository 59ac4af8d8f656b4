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
  const { broadcastMode, cameraHeroes, zone, eventDetail, blueTeam, redTeam, score, maxTurns } = request;
  const turns: CasterTurn[] =
    broadcastMode === 'burst_combat'
      ? [
          { caster: 'lingxi', emotion: 'tension', text: zone },
          { caster: 'xuanxiao', emotion: 'climax', text: eventDetail },
          { caster: 'moyuan', emotion: 'calm', text: `${blueTeam} ${score} ${redTeam}` },
        ]
      : [
          { caster: 'moyuan', emotion: 'calm', text: eventDetail },
          { caster: 'lingxi', emotion: 'calm', text: cameraHeroes[1]?.hero ?? redTeam },
        ];
  return turns.slice(0, maxTurns).map((turn, index) => {
    const mark = String.fromCharCode(FIRST_MARK + 4 * count + index);
    return { ...turn, text: `[${mark}] ${turn.text}` };
  });
}
