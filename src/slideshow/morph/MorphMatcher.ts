/**
 * Tells what of a slide that goes turns into what of the one that comes, for the transition in which objects glide to
 * their new places. It keeps nothing: whoever draws such a transition keeps the answers as long as the slides stay.
 */

import { joinTopics } from '../../core/joinTopics';
import { frames } from './frames';
import { objectMatches } from './objects';
import { textPieces } from './pieces';

export const MorphMatcher = joinTopics(objectMatches, textPieces, frames);
