/** The first script of the page. */
import('../main');
