/**
 * Gold is for the player and the main action, jade for allies and success, cinnabar for enemies and danger.
 */
export type Tone = 'gold' | 'straw' | 'jade' | 'cinnabar' | 'azure' | 'cyan' | 'violet' | 'plain';
