/** Gold is the player and the main action, jade allies and success, cinnabar enemies and danger. */
export type Tone = 'gold' | 'jade' | 'cinnabar' | 'azure' | 'violet' | 'plain';
