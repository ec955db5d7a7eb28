package com.quelvan.paipan;

import android.os.Bundle;
import android.webkit.WebSettings;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    /** What the pages are made for: twice the usual type would leave no room for a line. */
    private static final float LARGEST_SCALE = 1.5f;

    /**
     * The phone's larger type sizes the root element, by which texts are measured. The web view's own zoom would
     * enlarge the boards too, whose signs then lie over each other.
     */
    @Override
    public void onCreate(Bundle savedInstanceState) {
        super.onCreate(savedInstanceState);
        // Newer phones lay the pages under their bars anyway. So the older ones do as well.
        EdgeToEdge.enable(this);
        float scale = Math.min(getResources().getConfiguration().fontScale, LARGEST_SCALE);
        WebSettings settings = getBridge().getWebView().getSettings();
        settings.setTextZoom(100);
        settings.setDefaultFontSize(Math.round(16 * scale));
    }
}
