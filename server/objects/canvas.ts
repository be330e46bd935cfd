/** Readies the server's canvas for what the client draws with: the same renderer then paints the tiles. */

import { createCanvas, DOMMatrix, Path2D } from '@napi-rs/canvas';
import { canvases } from '../../src/vector/canvases';
import { scenePainter } from '../../src/vector/shapes/scenes';
import { formControlDrawers } from '../../src/vector/text/formControls';
import { drawControl } from './controls/pictures';
import { drawScene } from './scenes/pictures';

Object.assign(globalThis, { DOMMatrix, Path2D });
formControlDrawers.make = () => ({ render: drawControl, hasPicture: () => true });
scenePainter.paint = drawScene;
canvases.make = (width, height) => createCanvas(width, height) as never;
