/** `framed.html`: frames the editor of the server that developers run, with all that stands in the page's own address. */

import '../kit/look';
import './developer.css';

const SERVER = 'localhost:9980';

const query = location.search || '?';
const editor = `${location.protocol}//${SERVER}/browser/42/vexa.html${query}`;
const frame = document.getElementById('frame') as HTMLIFrameElement;
frame.src = `${editor}&NotWOPIButIframe=true`;
const link = document.getElementById('link') as HTMLAnchorElement;
link.href = editor;
